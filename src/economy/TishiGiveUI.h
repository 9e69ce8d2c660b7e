// Gives one thing to one friend.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/PlayerRow.h"
#include "ui/Price.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/Tabs.h"
#include "ui/UILogic.h"
#include "ui/UIWarpContent.h"

struct Shop;

class TishiGiveUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> mBackBtn, mGiveBtn, UnderBg_Search, NumberAdd, NumberMinus;
  Ref<ShowItemBaseMono> mItem;
  Ref<Tabs> mPrices;        // for how long
  Ref<SceneObject> mCount;  // or how many
  Ref<InputField> NumberInputField, UnderBg_InputField1;
  Ref<PriceTag> mCost;
  Ref<Text> RebateTiShi, TiShi;
  Ref<UIWarpContent> GiveFriendUIWContent;
  Ref<PlayerRow> SelGiveInfo;  // whom it will go to
  FIELDS_AFTER(UIMonoBase, mBackBtn, mGiveBtn, UnderBg_Search, NumberAdd, NumberMinus, mItem, mPrices, mCount,
               NumberInputField, UnderBg_InputField1, mCost, RebateTiShi, TiShi, GiveFriendUIWContent, SelGiveInfo)
};

class TishiGiveUI : public UISingletonMono<TishiGiveUI, TishiGiveUIMono> {
 public:
  static void Show(const Shop* vShop, int vSex = 0);
  void OnStarted() override;

 private:
  static constexpr int Most = 999;
  void SetCount(int next);
  void ShowCost();
  void Search();
  void OnClickGiveBtn();
  Price Cost() const;  // of all of it, before the discount
  const Shop* shop = nullptr;
  std::vector<Price> prices;
  int chosen = 0, count = 1, friendId = 0;
  float rebate = 1;  // what an event leaves of the price
  std::vector<int> friends;
};
