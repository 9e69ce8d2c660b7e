// Tells which achievements were reached just now, one after the other.
#pragma once

#include <vector>

#include "ui/UILogic.h"

class Text;

class AchieveGetUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> mItemObj;  // the panel that slides in
  Ref<UIWrapper> mCloseBtn, mGotoBtn, mAchieveIcon;
  Ref<Text> mAchieveNameText;
  FIELDS_AFTER(UIMonoBase, mItemObj, mCloseBtn, mGotoBtn, mAchieveIcon, mAchieveNameText)
};

class AchieveGetUI : public UISingletonMono<AchieveGetUI, AchieveGetUIMono> {
 public:
  static void Show(const std::vector<int>& ids);
  void OnStarted() override;

 private:
  void StartShow();
  std::vector<int> mIdList;
  size_t mIndex = 0;
  Running timer;
};
