// Shown while the login server lets the player wait.
#pragma once

#include "ui/UILogic.h"

class QueueUpUI : public UISingleton<QueueUpUI> {
 public:
  // Opens the window, or gives the open one another message.
  static void ShowOK(const std::string& msg, std::function<void()> cancel, const std::string& cancelMsg);
  void SetMsg(const std::string& text);
  void AnimatorClose();
  void OnStarted() override;

 private:
  std::string msg, cancelMsg;
  std::function<void()> cancleCallBack;
};
