// The way into a battle royale: alone, or in a team. The team that comes of it opens the ready room.
#pragma once

#include "data/TeamInfo.h"
#include "ui/UILogic.h"

class DTSModelSelectUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, SoloBtn, MoreBtn;
  FIELDS_AFTER(UIMonoBase, BackBtn, SoloBtn, MoreBtn)
};

class DTSModelSelectUI : public UISingletonMono<DTSModelSelectUI, DTSModelSelectUIMono> {
 public:
  DTSModelSelectUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void CreatTeam(TeamMatchType type);
  void DTSTeamInfoChangeCallBack();
};
