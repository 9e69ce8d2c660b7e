// Two pop-ups of the season's badge: a new level with all that waits to be claimed, and the offer of the premium badge
// with what it would bring at once.
#pragma once

#include "data/Rewards.h"
#include "ui/UILogic.h"

class TrinketOfferMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mOpenBtn;
  Ref<SceneObject> mItemList;
  Ref<Text> mLastLevel, mCurLevel, mOpenText;  // of the level-up only,
  Ref<SceneObject> mLevelObj;                  // and all that shows its levels
  static constexpr std::string_view OptionalFields =
      " ResetBgRectTrans PerspevtiveObj mLastLevel mCurLevel mOpenText mLevelObj ";
  FIELDS_AFTER(UIMonoBase, mBackBtn, mOpenBtn, mItemList, mLastLevel, mCurLevel, mOpenText, mLevelObj)
};

class TrinketLevelUpUI : public UISingletonMono<TrinketLevelUpUI, TrinketOfferMono> {
 public:
  static void Show(std::function<void()> CloseCallBack = {});  // runs after the offer to which its way back leads
  void OnStarted() override;

 private:
  void OnClickOpen();
  void OnClickBack();
  void OnClose();  // this level is no news any more
  std::function<void()> CloseCallBack;
};

class TrinketOpenUI : public UISingletonMono<TrinketOpenUI, TrinketOfferMono> {
 public:
  static void Show(std::function<void()> CloseCallBack = {});  // nothing for those who have it
  void OnStarted() override;

 private:
  void OnClickBack();
  std::function<void()> CloseCallBack;
};
