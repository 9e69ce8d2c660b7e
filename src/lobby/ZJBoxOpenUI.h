// The box that a season of rank battles leaves behind, for the step that the player had at its end.
#pragma once

#include "ui/UILogic.h"

class Text;

class ZJBoxOpenMono : public UIMonoBase {
 public:
  Ref<Text> ZJBoxOpen_BoxName;
  Ref<UIWrapper> ZJBoxOpen_Box, ZJBoxOpen_OpenBox, ZJBoxOpen_BoxBtn, ZJBoxOpen_OpenBoxClose;
  Ref<SceneObject> hasBoxEff;
  FIELDS_AFTER(UIMonoBase, ZJBoxOpen_BoxName, ZJBoxOpen_Box, ZJBoxOpen_OpenBox, ZJBoxOpen_BoxBtn,
               ZJBoxOpen_OpenBoxClose, hasBoxEff)
};

class ZJBoxOpenUI : public UISingletonMono<ZJBoxOpenUI, ZJBoxOpenMono> {
 public:
  static bool Waits();  // there is one that he hasn't opened
  static void Show();
  void OnStarted() override;

 private:
  void OpenBox(int reward);
};
