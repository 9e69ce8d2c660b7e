// The grades of those who recharge, with a gift for each, and diamonds to get there.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/Tabs.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

class VipUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn;
  Ref<Text> mLevel, mNeed, mPaid;
  Ref<Image> mFilled;
  Ref<Tabs> mTabs;  // diamonds, what the grades bring
  Ref<UIWarpContent> mGold, mGrades;
  FIELDS_AFTER(UIMonoBase, mBackBtn, mLevel, mNeed, mPaid, mFilled, mTabs, mGold, mGrades)
};

class VipUI : public UISingletonMono<VipUI, VipUIMono> {
 public:
  VipUI() { UIType = UITypes::界面; }
  static void Show() { Open("vipui", {}, {.once = true}); }
  void OnStarted() override;

 private:
  void Draw();
  void ShowGold();
};
