// The grades of those who recharge, with a gift for each.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

class VipUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mChargeBtn;
  Ref<Text> mLevel, mNeed, mPaid;
  Ref<Image> mFilled;
  Ref<UIWarpContent> mGrades;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mChargeBtn, mLevel, mNeed, mPaid, mFilled, mGrades)
};

class VipUI : public UISingletonMono<VipUI, VipUIMono> {
 public:
  VipUI() { UIType = UITypes::界面; }
  static void Show() { Open("vipui", {}, {.once = true}); }
  void OnStarted() override;

 private:
  void Draw();
};
