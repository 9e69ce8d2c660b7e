// Presents for friends: the goods that may be given, for him or for her.
#pragma once

#include "economy/GoodsList.h"
#include "figures/TryOn.h"

class GiveUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> TopRightBack, TopShopBack, TopRightJewelAdd, Refre;
  Ref<Tabs> mSex;  // boy, girl
  Ref<GoodsList> mGoods;
  Ref<TryOn> ModelImg;
  FIELDS_AFTER(UIMonoBase, TopRightBack, TopShopBack, TopRightJewelAdd, Refre, mSex, mGoods, ModelImg)
};

class GiveUI : public UISingletonMono<GiveUI, GiveUIMono> {
 public:
  static constexpr int OpensAtLevel = 15;
  GiveUI() { UIType = UITypes::界面; }
  static void Show(Shop_Tpye showType = Shop_Tpye::武器);
  void OnStarted() override;
  void CloseGive();

 private:
  void ShowSex(int sex);
  int sex = 1;
};
