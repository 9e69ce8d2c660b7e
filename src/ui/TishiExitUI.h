// "Do you want to leave?", with staying as the easy answer: one at a time, however often it is asked for, also while
// bundles can't be read.
#pragma once

#include "ui/TishiSelectUI.h"

class TishiExitUI : public UISingletonMono<TishiExitUI, TishiSelectUIMono> {
 public:
  using Answer = std::function<void()>;
  static void Show(const std::string& msg, Answer sureCallBack, Answer cancleCallBack = {},
                   const std::string& okMsg = "确定", const std::string& cancelMsg = "取消", int sortOrder = 200);
  void AnimatorClose();
  void OnStarted() override;

 private:
  std::string msg, okMsg, cancelMsg;
  Answer sureCallBack, cancleCallBack;
  int sortOrder = 200;
};
