// The main window of the lobby. For now it shows who is there.
#pragma once

#include "ui/UILogic.h"

class ZhuChengUI : public UISingleton<ZhuChengUI> {
 public:
  ZhuChengUI() { UIType = UITypes::界面; }
  static void Show() { Open("zhuchengui", {}, {.once = true}); }
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void Refresh();
  void ShowAvatar();
};
