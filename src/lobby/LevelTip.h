// The lobby's assistant: names the task of the ladder that is nearest to its end, with what it brings. When none is
// open, it tells where to find what.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

class ShowItemBaseMono;

class LevelTip : public UIMonoBase {
 public:
  Ref<SceneObject> mLevelTipsContent, mLevelTipRewardObj;
  Ref<Text> mLevelTipsText, mLevelTipCurNum;
  Ref<Image> mLevelTipCurFill;
  Ref<ShowItemBaseMono> mLevelTipRewardItem;
  Ref<UIWrapper> mLevelTipsGotoBtn, mLevelTipsCloseBtn;
  FIELDS_AFTER(UIMonoBase, mLevelTipsContent, mLevelTipRewardObj, mLevelTipsText, mLevelTipCurNum, mLevelTipCurFill,
               mLevelTipRewardItem, mLevelTipsGotoBtn, mLevelTipsCloseBtn)
  void OnCreated() override;
  void OnEnabled() override { LevelTipsRefresh(); }
  void OnDisabled() override { timer.Stop(); }

 private:
  void LevelTipsRefresh();
  void RefreshLater();
  Running timer;
  bool isNew = false;  // the ladder: the lobby has yet to introduce it
};
