// The shop: goods by menu, and the player's figure that tries them on.
#pragma once

#include "data/ShopRows.h"
#include "ui/UILogic.h"

class GoodsList;
class Image;
class TryOn;

class ShopUI2Mono : public UIMonoBase {
 public:
  Ref<UIWrapper> TopRightBack, TopRightJewelAdd, Refre, GiveBtn, DBCBtn;
  Ref<GoodsList> mGoods;
  Ref<TryOn> ModelImg;
  std::vector<Ref<Image>> mWorn;  // what the figure has on: weapon, hat, top, shoes, back
  FIELDS_AFTER(UIMonoBase, TopRightBack, TopRightJewelAdd, Refre, GiveBtn, DBCBtn, mGoods, ModelImg, mWorn)
};

class ShopUI2 : public UISingletonMono<ShopUI2, ShopUI2Mono> {
 public:
  ShopUI2() { UIType = UITypes::界面; }
  static void Show(float, Shop_Tpye);
  void CloseShop();
  void OnStarted() override;

 private:
  void TryIt(int itemId);  // on top of what was tried before; 0: as the player is dressed
  void TryOwn(int itemId);
};
