// The older lobby's bar, for who prefers it to today's lobby: the settings keep that choice.
#pragma once

#include "lobby/ZhuchengUIOld.h"

enum class FunctionType : int32_t;

class ZhuCheng2D : public UISingletonMono<ZhuCheng2D, ZhuchengUIOld> {
 public:
  ZhuCheng2D() { UIType = UITypes::界面; }
  static void Show();
  Routine Introduce(FunctionType opened);  // of some functions the window opens, too
  static void OpenFriend();
  static void ShowMail();
  static void BagOpen();
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override;

 private:
  void InitBindClick();
};
