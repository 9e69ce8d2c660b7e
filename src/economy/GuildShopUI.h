// What contributions to the own team buy. The servers say what there is.
#pragma once

#include "ui/ItemDetails.h"
#include "ui/Price.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

class GuildGoodsMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  Ref<PriceTag> mPrice;
  FIELDS_AFTER(UIMonoBase, mItem, mPrice)
};

class GuildShopUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mCloseBtn, mBuy;
  std::vector<Ref<UIWarpContent>> mPanels;  // for 30 days, for 7 days, things
  Ref<SceneObject> mInfo;                   // of the chosen one
  Ref<ShowItemBaseMono> mItem;
  Ref<Text> mGrade, mDesc;
  std::vector<Ref<Image>> mColors;  // behind them, by its kind
  std::vector<Ref<ItemProMono>> mProList;
  std::vector<Ref<SceneObject>> mStars;
  Ref<PriceTag> mPrice;
  FIELDS_AFTER(UIMonoBase, mCloseBtn, mBuy, mPanels, mInfo, mItem, mGrade, mDesc, mColors, mProList, mStars, mPrice)
};

class GuildShopUI : public UISingletonMono<GuildShopUI, GuildShopUIMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  struct Good {
    int id = 0, item = 0;
    Price price;
  };
  void Search();
  void FillPanel(size_t panel);
  void Choose(const Good& good);
  void Buy();
  std::vector<Good> goods[3];  // of each panel
  Good chosen;
};
