// What the members of a camp get at the end: both lists beforehand, the own one afterwards, and a reminder of that in
// the lobby.
#pragma once

#include "ui/UILogic.h"

class ClaimButton;
class Image;
class Json;
class Text;
struct WeekendBattle;

class CampMatchRewardMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mLose;
  Ref<Text> mTitleText, mContent, mMiniWinPointText;
  Ref<SceneObject> mWinItemList, mLoseItemList;
  Ref<ClaimButton> mClaim;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mLose, mTitleText, mContent, mMiniWinPointText, mWinItemList, mLoseItemList,
               mClaim)
};

class CampMatchCampRewardUI : public UISingletonMono<CampMatchCampRewardUI, CampMatchRewardMono> {
 public:
  static void Show(const WeekendBattle* vData);  // a camp's row
  void OnStarted() override;

 private:
  const WeekendBattle* _data = nullptr;
};

class CampMatchGetRewardUI : public UISingletonMono<CampMatchGetRewardUI, CampMatchRewardMono> {
 public:
  static void Show(bool isWin, const WeekendBattle* vData);
  void OnStarted() override;

 private:
  void ShowClaim();
  bool _m_isWin = false;
  const WeekendBattle* _m_data = nullptr;
};

class CampMatchTishiGetRewardMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mCampAWin, mCampBWin, mGetRewardBtn;
  Ref<Image> mCampAIcon, mCampBIcon;  // the left camp first
  FIELDS_AFTER(UIMonoBase, mBackBtn, mCampAIcon, mCampAWin, mCampBIcon, mCampBWin, mGetRewardBtn)
};

class CampMatchTishiGetRewardUI : public UISingletonMono<CampMatchTishiGetRewardUI, CampMatchTishiGetRewardMono> {
 public:
  static void Show();  // nothing for who has too few points
  void OnStarted() override;

 private:
  void ShowWinner(const Json& totals);
  bool _m_isWin = false;  // known once the totals are there
};
