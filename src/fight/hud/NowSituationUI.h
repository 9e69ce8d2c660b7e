// How the running fight stands, fighter by fighter, at the moment in which it is opened.
#pragma once

#include "ui/UILogic.h"

class PlayerControllerManager;
class RoomUserInfo;

class NowSituationUI : public UISingleton<NowSituationUI> {
 public:
  static void Show();
  void RefreshInfo();
  void OnStarted() override;

 private:
  void ShowTeams();
  void ShowRow(PlayerControllerManager& fighter, const RoomUserInfo& seat);
};
