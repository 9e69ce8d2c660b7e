// Renews one thing whose time is over, or lets it go.
#pragma once

#include <functional>

#include "ui/ItemCell.h"
#include "ui/Price.h"
#include "ui/UILogic.h"

class XufeiUIMono : public UIMonoBase {
 public:
  Ref<ItemCell> mItem;
  Ref<UIWrapper> mBack, mGiveUp;
  std::vector<Ref<UIWrapper>> mBuyBtns;
  std::vector<Ref<PriceTag>> mPrices;
  FIELDS_AFTER(UIMonoBase, mItem, mBack, mGiveUp, mBuyBtns, mPrices)
};

class XufeiUI : public UISingletonMono<XufeiUI, XufeiUIMono> {
 public:
  enum Request { GiveUp = 9, Renew = 10 };
  // `callBack` runs once it is renewed. What can't be renewed says why.
  static void Show(int itemId, std::function<void()> callBack = {});
  void OnStarted() override;

 private:
  void RenewFor(const Price& price, int index);
  const Item* item = nullptr;
  std::function<void()> callBack;
};
