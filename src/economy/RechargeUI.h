// Packs of diamonds for money.
#pragma once

#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

// Describes the recharge window: RechargeUI lists packs through InfoContent, and each row is a
// RechargeItemMono that Fill writes from a Recharge row. The table type is only referred to here,
// so a declaration is enough.
struct Recharge;

class RechargeItemMono : public UIMonoBase {
 public:
  Ref<Text> NumShow, mGift, Price;
  Ref<SceneObject> DoubleImg;
  Ref<UIWrapper> BayBtn;
  std::vector<Ref<SceneObject>> mDiamonds;  // more of them for larger packs
  FIELDS_AFTER(UIMonoBase, NumShow, mGift, Price, DoubleImg, BayBtn, mDiamonds)
};

class RechargeUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, mVipBtn;
  Ref<UIWarpContent> InfoContent;
  FIELDS_AFTER(UIMonoBase, BackBtn, mVipBtn, InfoContent)
};

class RechargeUI : public UISingletonMono<RechargeUI, RechargeUIMono> {
 public:
  RechargeUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;
  // Static, so a row can be drawn without an open window.
  static void Fill(RechargeItemMono& row, const Recharge& pack);

 private:
  void LoadRechargeItem();
};
