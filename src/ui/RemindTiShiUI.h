// Counts down until the server opens, then goes back to the login.
#pragma once

#include "ui/UILogic.h"

class RemindTiShiUI : public UISingleton<RemindTiShiUI> {
 public:
  static void Show(float startServerTime);  // seconds
  void OpenAnimator();
  void CloseAnimator(std::function<void()> callBack);
  void OnStarted() override;

 private:
  Routine Count();
  void Return();
  float startServerTime = 0;
};
