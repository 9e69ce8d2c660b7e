// Panels that show the tasks of their event and nothing else. Each is a template and a line here.
#include "events/TaskPanel.h"

namespace {

class ActivityTimeLoginUI : public TaskPanel {};
class PackageExchangeUI : public StillTaskPanel {};
class ActivityTaskExchangeUI : public StillTaskPanel {
 public:
  ActivityTaskExchangeUI() { claimedGoDown = true; }
};

const RegisterComponent<ActivityTimeLoginUI> timeLogin;
const RegisterComponent<ActivityTaskExchangeUI> taskExchange;
const RegisterComponent<PackageExchangeUI> packageExchange;

}  // namespace
