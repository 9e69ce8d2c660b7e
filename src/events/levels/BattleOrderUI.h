// The season's pass: rewards for rank steps, and the chest at the season's end.
#pragma once

#include "events/TaskBaseMono.h"
#include "ui/Tabs.h"

// A step's rewards, with its badge.
class BattleOrderLevelContentItemMono : public TaskBaseMono {
 public:
  Ref<Image> mStepIcon;
  FIELDS_AFTER(TaskBaseMono, mStepIcon)
};

class BattleOrderUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, mSeasonReward;  // a chest for each step
  Ref<Tabs> mTabs;
  Ref<Text> PlayerZhanJie, mPlayerStep, mPlayerReward, mRewardTishi;
  Ref<UIWarpContent> mLevels;
  FIELDS_AFTER(UIMonoBase, BackBtn, mSeasonReward, mTabs, PlayerZhanJie, mPlayerStep, mPlayerReward, mRewardTishi,
               mLevels)
};

class BattleOrderUI : public UISingletonMono<BattleOrderUI, BattleOrderUIMono> {
 public:
  enum Page { Levels = 1, Season = 2 };
  BattleOrderUI() { UIType = UITypes::界面; }
  static void Show(int type);
  void OnStarted() override;
  bool guiderClick = false;  // the chest was pressed

 private:
  void ShowLevels(bool IsAnim);
  void ShowSeason();
  Page first = Levels;
};
