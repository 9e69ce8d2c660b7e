// How windows of events come and go.
#pragma once

#include "ui/UIWrapper.h"

class EventWindow {
 public:
  // A column on the left comes over that edge, and leaves there.
  static void SlideIn(const Ref<SceneObject>& column);
  static void SlideOut(const Ref<SceneObject>& column);
  // A button takes presses half a second later: who pressed twice meant the window below.
  static void WaitToEnable(const Ref<UIWrapper>& button);
  // The whole window fades while it becomes smaller.
  static void Shrink(const Ref<SceneObject>& window);
};
