// The best players by level and by rank step, with the figure of the chosen one.
#pragma once

#include <vector>

#include "data/Role.h"
#include "ui/PlayerRow.h"

class Stage;
class Tabs;
class UIWarpContent;

class RankItemsMono : public PlayerRow {
 public:
  Ref<SceneObject> Rank;  // its digits
  Ref<Image> RankImg;     // the medals of the first three
  FIELDS_AFTER(PlayerRow, Rank, RankImg)
  void Show(const RoleFriend& player, int rank);
};

class RankingListMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back, LookInfoBtn;
  Ref<Tabs> mTabs;
  Ref<UIWarpContent> mList;
  Ref<PlayerRow> mOwn;
  Ref<SceneObject> MyRank, MyNoRank;
  Ref<SceneObject> RightBg, TheTopThreeTrf;  // the sheet, and the first three above its list
  std::vector<Ref<PlayerRow>> mPodium;
  Ref<SceneObject> mChosen, mEmpty;
  Ref<Stage> mFigure;
  Ref<Text> mName;
  std::vector<Ref<UIWrapper>> mOutfit;  // weapon, hat, top, shoes, back, footprint
  FIELDS_AFTER(UIMonoBase, Back, LookInfoBtn, mTabs, mList, mOwn, MyRank, MyNoRank, RightBg, TheTopThreeTrf, mPodium,
               mChosen, mEmpty, mFigure, mName, mOutfit)
};

class RankingList : public UISingletonMono<RankingList, RankingListMono> {
 public:
  RankingList() { UIType = UITypes::界面; }
  // 1 levels, 2 steps. `stype` 2: only who takes part in the race.
  static void Show(int type, int stype = 1);
  void OnStarted() override;

 private:
  struct Place {
    RoleFriend player;
    int rank = 0;
  };
  struct Ranking {
    bool isKnown = false;
    std::vector<Place> places;
    std::optional<Place> own;
  };

  void ShowTab(int tab);
  void Fill();
  int LineOf(int rank) const;  // in the list; -1: nobody has it
  void Choose(int index);
  void ShowFigure(const RoleFriend& player);

  Ranking rankings[2];
  int tp = 1, stp = 1, tab = 0;
  int selectIndex = 0;
  Scope choice;  // ends what an earlier choice still waits for
};
