// A notice that the link is gone, until it is back.
#pragma once

#include "ui/UILogic.h"

class DisConnectThishiUI : public UISingleton<DisConnectThishiUI> {
 public:
  static void Show();
  static void CloseOnConected();

 private:
  static inline bool isShow = false;  // also while the window is on its way
};
