// The season's badge: its levels with a free and a premium reward each, a look at what one could get, and its tasks.
#pragma once

#include "data/BadgeState.h"
#include "ui/UILogic.h"

class ClaimButton;
class ShowItemBaseMono;
class Tabs;
class TryOn;
class UIWarpContent;

// What a level gives, to everybody or with the premium badge.
class TrinketRewardMono : public UIMonoBase {
 public:
  Ref<SceneObject> mItems, HasGet, CanGet, NotGet;
  FIELDS_AFTER(UIMonoBase, mItems, HasGet, CanGet, NotGet)
};

class TrinketUIRewardItemMono : public UIMonoBase {
 public:
  Ref<Text> mLevelNumberText;
  Ref<SceneObject> mReached;
  Ref<TrinketRewardMono> mFree, mMonthCard;
  FIELDS_AFTER(UIMonoBase, mLevelNumberText, mReached, mFree, mMonthCard)
};

class TrinkUITaskItemMono : public UIMonoBase {
 public:
  Ref<Text> mTaskDec, mTaskNum;
  Ref<Image> mTaskFill;
  Ref<ShowItemBaseMono> mRewardIcon;
  Ref<ClaimButton> mState;
  FIELDS_AFTER(UIMonoBase, mTaskDec, mTaskNum, mTaskFill, mRewardIcon, mState)
};

class TrinketUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mWenhaoBtn, mBuyBtn, mGetBtn;
  Ref<UIWrapper> LeftBtn, RightBtn;  // the levels go left, and right
  Ref<Tabs> mMenus, mTaskMenus;
  Ref<Text> Bottom_NowSeason, Bottom_Time, mLevelText, mExpText;
  Ref<Image> mFilledImage;
  Ref<UIWarpContent> mRewardListContent, mTaskListContent;
  Ref<Image> mIcon;  // what tasks of the season give
  // The look at a reward
  Ref<TryOn> mModel;
  Ref<Image> mItemImage;
  Ref<Text> mItemName, mItemDec;
  Ref<UIWrapper> mVoicePlay;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mWenhaoBtn, mBuyBtn, mGetBtn, LeftBtn, RightBtn, mMenus, mTaskMenus,
               Bottom_NowSeason, Bottom_Time, mLevelText, mExpText, mFilledImage, mRewardListContent, mTaskListContent,
               mIcon, mModel, mItemImage, mItemName, mItemDec, mVoicePlay)
};

class TrinketUI : public UISingletonMono<TrinketUI, TrinketUIMono> {
 public:
  TrinketUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void TrinketChangeCallBack();
  void OnClickRewardMenu();
  void MoveLevels(bool left);
  void onInitializeItemReward(const Ref<SceneObject>& node, int index);
  void FillReward(TrinketRewardMono& cell, const TrinketLv& row, bool free);
  void Press(const TrinketLv& row, bool free);
  void OnClickGetBtn();
  void ActivityGetReward(int id, bool free);
  Routine OfferMore();
  void RefresRewardShow(const RewardShowData& reward);
  void RefreshVoice(int sound);
  Routine WaitPlayOver(float time);
  void OnClickTaskMenu();
  void ShowTasks();
  void RefreshTask(const Ref<SceneObject>& node, int index);

  BadgeState badge;
  int _m_curClickRewardLv = 0;  // the level whose reward was pressed last
  std::vector<const TrinketTask*> tasks;
  Running heard;
};
