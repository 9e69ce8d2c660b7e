// The lobby's assistant: takes all gifts that wait anywhere with one press; else it names the task of the ladder that
// is nearest to its end, with what it brings. When none is open, it tells where to find what.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/ClaimButton.h"
#include "ui/UILogic.h"

class ItemCell;

class LevelTip : public UIMonoBase {
 public:
  Ref<SceneObject> mLevelTipsContent, mLevelTipRewardObj;
  Ref<Text> mLevelTipsText, mLevelTipCurNum;
  Ref<Image> mLevelTipCurFill;
  Ref<ItemCell> mLevelTipRewardItem;
  Ref<UIWrapper> mLevelTipsGotoBtn, mLevelTipsCloseBtn;
  Ref<ClaimAll> mAll;
  FIELDS_AFTER(UIMonoBase, mLevelTipsContent, mLevelTipRewardObj, mLevelTipsText, mLevelTipCurNum, mLevelTipCurFill,
               mLevelTipRewardItem, mLevelTipsGotoBtn, mLevelTipsCloseBtn, mAll)
  void OnCreated() override;
  void OnEnabled() override { LevelTipsRefresh(); }

 private:
  void LevelTipsRefresh();
  bool OfferGifts();  // whether there are any
  void RefreshLater();
  Running timer;
  bool isStale = false;
};
