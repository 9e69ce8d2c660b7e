// The main window of the lobby. For now it shows who is there, and leads to the rooms.
#pragma once

#include "ui/UILogic.h"

class Camera;

class ZhuChengUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mJJCImg, mJJCBtn;    // the arena: with a team into a match
  Ref<UIWrapper> mModeBtn, mRoomBtn;  // beside it: the day's modes, and rooms that players make
  FIELDS_AFTER(UIMonoBase, mJJCImg, mJJCBtn, mModeBtn, mRoomBtn)
};

class ZhuChengUI : public UISingletonMono<ZhuChengUI, ZhuChengUIMono> {
 public:
  ZhuChengUI() { UIType = UITypes::界面; }
  static void Show() { Open("zhuchengui", {}, {.once = true}); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override;

 private:
  Ref<Camera> MainCam;  // of the scene, off while the lobby is covered
  static void LeaveOrBackToRoom();
  void Refresh();
  Routine Introduce();
};
