// The home of the camps' battle: how both stand, what the player brought in, and the ways to fight and to rewards.
#pragma once

#include "data/CampState.h"
#include "ui/UILogic.h"

class Image;
class Text;

class CampMatchMainUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mMyWinPoingBtn, mRankBtn, mCampFinalRewardBtn, mRuleBtn, mGotoFightBtn, mTimeOverBtn,
      mFightShopBtn;
  std::vector<Ref<Image>> mIcons, mBars;  // the left camp first
  std::vector<Ref<Text>> mNames, mPoints;
  std::vector<Ref<UIWrapper>> mSelfIcons, mWinIcons;
  Ref<Text> mMyWinPointText, mEndTimeLast;
  Ref<Image> mTitleIcon;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mMyWinPoingBtn, mRankBtn, mCampFinalRewardBtn, mRuleBtn, mGotoFightBtn,
               mTimeOverBtn, mFightShopBtn, mIcons, mBars, mNames, mPoints, mSelfIcons, mWinIcons, mMyWinPointText,
               mEndTimeLast, mTitleIcon)
};

class CampMatchMainUI : public UISingletonMono<CampMatchMainUI, CampMatchMainUIMono> {
 public:
  CampMatchMainUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void ShowCamps();
  void ShowTotals(std::pair<double, double> totals);
  void ShowTime();
  void ShowResult();
};
