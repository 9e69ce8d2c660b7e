/*
 * Delays a callback by a routine that runs on the given component.
 */
#include "core/ComponentExpand.h"

Running ComponentExpand::WaitTimeStartCoroutine(Component& val, float time, std::function<void()> CallBack) {
  return val.Run(WaitTimeRunAction(time, std::move(CallBack)));
}

void ComponentExpand::SetActiveSafe(SceneObject& obj, bool value) { obj.SetActive(value); }

Routine ComponentExpand::WaitTimeRunAction(float WaitTime, std::function<void()> CallBack) {
  // At 0 the routine reaches the callback without suspending here.
  if (WaitTime != 0) co_await Seconds(WaitTime);
  CallBack();
}
