// The lobby's plate of the player himself: portrait, name, title, how far he is on the way to the next level and step,
// and the cards that still count for him.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

class PointShowInfoUI;

class RolePanel : public UIMonoBase {
 public:
  Ref<Image> mPersonIcon, mPlayerTitleName, mStepImg;
  Ref<Text> mPlayerName, mExp, mStepExp;
  Ref<Image> mExpFill, mStepFill;
  Ref<SceneObject> mLevelPerent;  // the digits of his level
  Ref<SceneObject> mStepPerent;   // hidden until he has a step
  std::vector<Ref<PointShowInfoUI>> mBuffs;
  FIELDS_AFTER(UIMonoBase, mPersonIcon, mPlayerTitleName, mStepImg, mPlayerName, mLevelPerent, mExp, mStepExp, mExpFill,
               mStepFill, mStepPerent, mBuffs)
  void OnStarted() override;

 private:
  void RefreshCharacter();
  void RefreshHead();
  void ConfigChangeCallBack();
};
