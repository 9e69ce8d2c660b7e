// The season's pass: rewards for rank steps, and the chest at the season's end.
#pragma once

#include "events/TaskBaseMono.h"
#include "ui/Tabs.h"

class BattleOrderUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, mSeasonReward;
  Ref<Tabs> mTabs;
  Ref<Text> PlayerZhanJie, mPlayerReward, mRewardTishi;
  Ref<UIWarpContent> mLevels;
  FIELDS_AFTER(UIMonoBase, BackBtn, mSeasonReward, mTabs, PlayerZhanJie, mPlayerReward, mRewardTishi, mLevels)
};

class BattleOrderUI : public UISingletonMono<BattleOrderUI, BattleOrderUIMono> {
 public:
  enum Page { Levels = 1, Season = 2 };
  BattleOrderUI() { UIType = UITypes::界面; }
  static void Show(int type) {
    if (Instance) Instance->Close();  // it shows what it was opened for
    Open("battleorder", [=](BattleOrderUI& window) { window.first = type == Season ? Season : Levels; },
         {.once = true});
  }
  void OnStarted() override;
  bool guiderClick = false;  // the chest was pressed

 private:
  void ShowLevels(bool rise);
  void ShowSeason();
  Page first = Levels;
};
