// The banner that ends a fight: everything stands still, then the results follow.
#pragma once

#include "ui/UILogic.h"

class FinishUI : public UISingleton<FinishUI> {
 public:
  static void Show(std::function<void()> action = {});
  static void CloseWindows();          // that may be open over a fight
  static inline Event<> WindowsClose;  // others of them
  void OnStarted() override;

 protected:
  void ResetBgSize() override;

 private:
  void StopEverything();
  void FinishCallback();
  void Enlarge();
  std::function<void()> _action;
};
