// The races of new servers: who reaches which level, or rank step, first.
#pragma once

#include "events/TaskBaseMono.h"
#include "ui/Tabs.h"

struct ActivityTime;

class UpGradeActivityUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back, Rank;
  Ref<SceneObject> mLeft;  // the sheet that slides in
  Ref<Tabs> mRaces;
  Ref<Text> mTimeName, mTime, mRule;
  Ref<Tabs> mTabs;  // for what is reached, for the final rank
  Ref<UIWarpContent> mRewards;
  FIELDS_AFTER(UIMonoBase, Back, Rank, mLeft, mRaces, mTimeName, mTime, mRule, mTabs, mRewards)
};

class UpGradeActivityUI : public UISingletonMono<UpGradeActivityUI, UpGradeActivityUIMono> {
 public:
  enum Race { Levels = 1, Steps = 2 };
  UpGradeActivityUI() { UIType = UITypes::界面; }
  static void Show(int type);
  void OnStarted() override;

 private:
  void ReadTimes(const ActivityTime& event);
  void ShowRace();
  void Draw(bool IsAnim);
  void Claim(int family, int id, OnReply then);
  Race race = Levels;
  bool isOver = false;
  std::string dates, claimDates, RankRewardEnd;  // of the races, and of what their final ranks bring
  int finalRank = 0;                             // 0: the race goes on, or nobody knows yet
};
