// The main window of the lobby: who the player is, what others say, and the way to everything else.
#pragma once

#include "data/FunctionOpenData.h"
#include "ui/UILogic.h"

class TouchRotate;

class ZhuChengUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mJJCImg, mJJCBtn;    // the arena: with a team into a match
  Ref<SceneObject> mJJCFinger;        // points at it
  Ref<UIWrapper> mModeBtn, mRoomBtn;  // beside it: the day's modes, and rooms that players make
  // What slides away to the left, and back
  Ref<SceneObject> mBottomLeftTrf, mListBg;
  Ref<UIWrapper> mHideBtn, mShowBtn, mInBtn, mOutBtn;
  Ref<TouchRotate> mTurn;  // over the player's figure
  FIELDS_AFTER(UIMonoBase, mJJCImg, mJJCBtn, mJJCFinger, mModeBtn, mRoomBtn, mBottomLeftTrf, mListBg, mHideBtn,
               mShowBtn, mInBtn, mOutBtn, mTurn)
};

class ZhuChengUI : public UISingletonMono<ZhuChengUI, ZhuChengUIMono> {
 public:
  ZhuChengUI() { UIType = UITypes::界面; }
  static void Show();
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override;
  void OnFrame() override { UpdateKey(); }
  bool IsAlone() const;
  void ShowEffect(bool v);  // sparks about the next gift, and for beginners all that leads to the arena
  static bool IsClear(const SceneObject& lobby);  // nothing stands over it but messages that pass
  static void EneterDaTaoSha();                   // alone with robots on the island where battle royales gather
  // What the player's level has opened: its icon flies to its place, and a lesson follows.
  Routine Introduce(FunctionType opened);
  // Whoever comes from a fight is back where he was, unless there is something to learn first.
  static void LeaveOrBackToRoom(bool (*isGuideWaiting)());

 private:
  Ref<SceneObject> mOnLineGiftEffect, JJCEff;
  static void UpdateKey();
  void BindRows();
  static bool CheckLeaveRoomToGuide();
  static void TestEneterDaTaoSha();  // alone in the battle itself
};
