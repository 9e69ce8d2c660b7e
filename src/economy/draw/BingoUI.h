// A board of 25 numbers. Balls bring numbers, and each line that is full brings a reward.
#pragma once

#include "economy/draw/Unseen.h"
#include "ui/Balance.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UILogic.h"

struct BingoReward;

class BingoItemMono : public UIMonoBase {
 public:
  Ref<Text> mNum;
  Ref<SceneObject> mMarked;
  FIELDS_AFTER(UIMonoBase, mNum, mMarked)
};

// A line's reward beside the board.
class BingoLineMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  Ref<SceneObject> mWon;
  FIELDS_AFTER(UIMonoBase, mItem, mWon)
};

class BingoUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back, Leftwenhao, LeftBingo1, LeftBingo5, TextThshiRootClose;
  Ref<SceneObject> TextThshi, mMenutf;     // mMenutf: the board with what it brings
  Ref<SceneObject> BGBgEff;                // shines round the machine until it draws
  std::vector<Ref<BingoItemMono>> mBoxes;  // what was drawn
  std::vector<Ref<BingoItemMono>> mBoard;
  std::vector<Ref<BingoLineMono>> mLines;  // by the place that a row of tb_bingo names, from 1
  std::vector<Ref<SceneObject>> mStars;    // lines to go until a new board
  FIELDS_AFTER(UIMonoBase, Back, Leftwenhao, LeftBingo1, LeftBingo5, TextThshiRootClose, TextThshi, mMenutf, BGBgEff,
               mBoxes, mBoard, mLines, mStars)
};

class BingoUI : public UISingletonMono<BingoUI, BingoUIMono> {
 public:
  BingoUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
  void OnEnabled() override;

 private:
  void LoadBingoItem();
  void LoadBingoReward();
  void StarShowHide();
  void GetRewardTime();
  void Draw(int count);
  Routine PrizeDraw(std::vector<int> numbers, std::vector<int> lines);
  void EndReveal();
  void SetButtonCanClick(bool on);
  size_t ExchangeNum = 3;  // lines to go until a new board
  bool revealing = false;  // pushes are shown at the end
  Unseen won;              // by the draw that is revealed
};
