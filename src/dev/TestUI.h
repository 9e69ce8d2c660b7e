// For developers: each press adds one more button, until the interface gets slow.
#pragma once

#include "ui/UILogic.h"

class TestUI : public UISingleton<TestUI> {
 public:
  void OnStarted() override;

 private:
  static inline int i = 0;
};
