// Panels that show the tasks of their event and nothing else. Each is a template and a line here.
#include "events/TaskPanel.h"

namespace {

class ActivityTimeLoginUI : public TaskPanel {};
class ActivityTaskExchangeUI : public TaskPanel {};
class PackageExchangeUI : public TaskPanel {};

const RegisterComponent<ActivityTimeLoginUI> timeLogin;
const RegisterComponent<ActivityTaskExchangeUI> taskExchange;
const RegisterComponent<PackageExchangeUI> packageExchange;

}  // namespace
