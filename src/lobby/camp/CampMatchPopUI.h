// Rewards for points, the ranking by them, and rewards for places in it.
#pragma once

#include "data/CampState.h"
#include "engine/base/json.h"
#include "engine/base/names.h"
#include "ui/UILogic.h"

class ClaimButton;
class Tabs;
class Text;
class UIWarpContent;
struct IntervalRewardData;

// The values double as the indexes of the tabs; renumbering them would open the wrong pages.
ENUM(CampMatchPopUIType, 胜点奖励 = 0, 胜点排行 = 1, 排行奖励 = 2)

class CampMatchRankItemMono : public UIMonoBase {
 public:
  Ref<Text> mRankText, mNameText, mWinPointText, mWinCount;
  FIELDS_AFTER(UIMonoBase, mRankText, mNameText, mWinPointText, mWinCount)
  void Fill(int rank, const std::string& name, int points, int wins) const;
};

class CampMatchRewardItem : public UIMonoBase {
 public:
  Ref<Text> mRewardDec;
  Ref<ClaimButton> mClaim;
  Ref<SceneObject> mItemList;
  FIELDS_AFTER(UIMonoBase, mRewardDec, mClaim, mItemList)
};

class CampMatchPopUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mRankPage;
  Ref<Tabs> mTabs;
  // mRewardList serves both reward pages, and mRankList only the ranking.
  Ref<UIWarpContent> mRewardList, mRankList;
  // The player's own row, built like those of the list but standing outside it.
  Ref<CampMatchRankItemMono> mSelfRank;
  Ref<Text> mGetRewardTime;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mRankPage, mTabs, mRewardList, mRankList, mSelfRank, mGetRewardTime)
};

class CampMatchPopUI : public UISingletonMono<CampMatchPopUI, CampMatchPopUIMono> {
 public:
  static void Show(CampMatchPopUIType page);
  void OnStarted() override;

 private:
  void Draw();
  void ShowRewards();
  void ShowRanking(const Json& reply);
  void FillReward(CampMatchRewardItem& row, const IntervalRewardData& band) const;
  // The open page; a late ranking reply is checked against it.
  CampMatchPopUIType type{};
  // What the rows of mRewardList show, by index, in the order of display.
  std::vector<IntervalRewardData> bands;
  // The lines of the last reply that have a place, by index of the row.
  std::vector<Json> ranking;
};
