// The end of a fight: everything stands still, the camera flies over the map, and then it shows who won. The pages that
// follow take their fighters from here.
#pragma once

#include "data/Role.h"
#include "fight/settlement/FinalScore.h"
#include "ui/UILogic.h"

class FightResult12 : public UISingleton<FightResult12> {
 public:
  FightResult12() { UIType = UITypes::界面; }
  static void Show();                       // the fight is over; who won comes later
  void ShowResult(const Json& settlement);  // the first one counts
  void ShowFinally();                       // the camera has arrived, too

  bool HasResult() const { return !_content.IsNull(); }
  static bool IsWaiting() { return Instance && !Instance->HasResult(); }

  // His figures from before this fight's pay. Other news may replace them in his record before he reads the pages.
  static inline LastRoleInfo Before;
  FinalScore Score;
  FightStyle CFightStyle{};

  void OnStarted() override;
  void OnDestroyed() override;

  static void Freeze(PlayerControllerManager& fighter);

 private:
  void RiseCamera();
  Routine EnterGameOverPath();
  Routine EnterGameOverForTower();
  void FailDictoryModel();
  Routine DieEffet(Ref<PlayerControllerManager> fighter);
  void ShowResult3();  // the pages that follow
  Json _content;
  bool _isWin = false;
  static inline bool IsShow = false;  // open, or on its way
};
