// Shows its object some time after the scene began.
#pragma once

#include "engine/scene/component.h"

class Delay : public Component {
 public:
  float delayTime = 1;  // seconds
  void DelayFunc();
  void OnStarted() override {
    After(delayTime, [this] { DelayFunc(); });
    Object().SetActive(false);
  }
  FIELDS(delayTime)
};
