// A box that opens after some minutes of play.
#pragma once

#include "ui/UILogic.h"

class OnlineGiftBoxUIMono : public UIMonoBase {
 public:
  Ref<Text> Time;
  Ref<SceneObject> Box, OpenBox;  // with their lights
  Ref<SceneObject> NoImg;         // over the button, while there is nothing to claim
  Ref<UIWrapper> Btn, CloseBtn;
  FIELDS_AFTER(UIMonoBase, Time, Box, OpenBox, NoImg, Btn, CloseBtn)
};

class OnlineGiftBoxUI : public UISingletonMono<OnlineGiftBoxUI, OnlineGiftBoxUIMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  void Count();
  void WaitOpen();
  bool isOpen = false;
};
