// The ladder of levels: what each one opens, and three tasks for it. Further tabs tell where to get what.
#pragma once

#include "events/TaskBaseMono.h"
#include "events/badges/UITag.h"
#include "ui/Tabs.h"

// A step of the ladder.
class LevelTipsMapItem : public UIMonoBase {
 public:
  Ref<UIWrapper> mMenuBtn;
  Ref<SceneObject> mMenuSelImage, mMenuLockImage, mMenuTipObj;
  Ref<SceneObject> mMenuGo;  // points to the next step
  Ref<Text> mMenuText, mMenuTipText;
  std::vector<Ref<SceneObject>> mStars;  // claimed tasks
  Ref<UITag> mReady;                     // a task waits to be claimed
  Ref<Image> mRewardIcon;                // of milestones
  void Place(int index, bool isLast) const;
  FIELDS_AFTER(UIMonoBase, mMenuBtn, mMenuSelImage, mMenuLockImage, mMenuTipObj, mMenuGo, mReady, mMenuText,
               mMenuTipText, mStars, mRewardIcon)
};

// Somewhere to go.
class LevelTipsUIGotoItemMono : public UIMonoBase {
 public:
  Ref<Image> mIcon;
  Ref<Text> mName, mDec;
  Ref<UIWrapper> mGotoBtn;
  FIELDS_AFTER(UIMonoBase, mIcon, mName, mDec, mGotoBtn)
};

class LevelTipsUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mFastGetreward;
  Ref<Tabs> mTabs;
  Ref<SceneObject> mMainTaskParent, mGotoParent;
  Ref<UIWarpContent> mMainTaskContent, mGotoContent;
  Ref<Text> mLevelText;
  std::vector<Ref<LevelTipsUIGotoItemMono>> mOpens;  // what the level opens
  std::vector<Ref<TaskBaseMono>> mLevelTasks;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mFastGetreward, mTabs, mMainTaskParent, mGotoParent, mMainTaskContent,
               mGotoContent, mLevelText, mOpens, mLevelTasks)
};

class LevelTipsUI : public UISingletonMono<LevelTipsUI, LevelTipsUIMono> {
 public:
  static constexpr int Ladder = -1;
  LevelTipsUI() { UIType = UITypes::界面; }
  // Ladder, or the number of a further tab. One that is open stays as it is.
  static void Show(int tabIndex);
  void OnStarted() override;

 private:
  void ShowTab(int tab);
  void FillStep(LevelTipsMapItem& step, int level);
  void ShowLevel(int level);
  void LevelTaskChangeCallBack();  // after a task has changed
  int NextToClaim() const;         // the highest reached level that has something to collect, else the player's own
  int first = Ladder, chosen = 0;
  std::vector<int> levels;
};
