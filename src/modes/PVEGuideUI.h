// The card that explains something in a level, a mark above that thing, and a finger on the button that it takes. Steps
// that run at the same time share it: the last one that shows something is seen.
#pragma once

#include "ui/UILogic.h"

class Text;

class PVEGuideView : public UIMonoBase {
 public:
  Ref<SceneObject> BG, IconBG, Aim, Finger;
  Ref<UIWrapper> Icon;
  Ref<Text> Infor;
  FIELDS_AFTER(UIMonoBase, BG, IconBG, Aim, Finger, Icon, Infor)
};

class PVEGuideUI : public UISingletonMono<PVEGuideUI, PVEGuideView> {
 public:
  // A row of the guide's texts. Without a target there is no mark.
  static void Show(int guideID, Ref<SceneObject> target = {}, Ref<UIWrapper> button = {});
  static void Hide(int guideID);  // unless another one is shown by now
  void OnLateFrame() override;

 private:
  void SetCurrentGuide(int guideID);
  int GuideID = 0;
  Ref<SceneObject> AimTarget;
  Ref<UIWrapper> pressed;
  std::optional<Vec2> home;  // of the card
};
