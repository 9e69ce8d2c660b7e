// What the Children's Day is about.
#include "engine/ui/rect.h"
#include "ui/Screens.h"
#include "ui/UILogic.h"

namespace {

class ActivityDaily61UIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back;
  FIELDS_AFTER(UIMonoBase, Back)
};
const RegisterComponent<ActivityDaily61UIMono> view;

// Has nothing to fill in, so OnStarted only wires the way back. Close is handed to CloseAnimation
// as its continuation instead of being called at the press, which would leave no window to
// animate.
class ActivityDaily61UI : public UISingletonMono<ActivityDaily61UI, ActivityDaily61UIMono> {
 public:
  ActivityDaily61UI() { UIType = UITypes::界面; }
  static void Show() { Open("activitydaily61", {}, {.once = true}); }
  void OnStarted() override {
    WaitToEnable(View->Back);
    View->Back->BindClick([this] { CloseAnimation([this] { Close(); }); });
  }
};
const Screens::Is screen("ActivityDaily61UI", [](int) { ActivityDaily61UI::Show(); });

}  // namespace
