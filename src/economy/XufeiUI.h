// Renews one thing whose time is over, or lets it go.
#pragma once

#include <functional>

#include "ui/Price.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UILogic.h"

class XufeiUIMono : public UIMonoBase {
 public:
  Ref<ShowItemBaseMono> mItem;
  Ref<UIWrapper> mBack;
  std::vector<Ref<UIWrapper>> mBuyBtns;
  std::vector<Ref<PriceTag>> mPrices;
  FIELDS_AFTER(UIMonoBase, mItem, mBack, mBuyBtns, mPrices)
};

class XufeiUI : public UISingletonMono<XufeiUI, XufeiUIMono> {
 public:
  enum Request { GiveUp = 9, Renew = 10 };
  // `callBack` runs once it is renewed. What can't be renewed says why.
  static void Show(int itemId, std::function<void()> callBack = {});
  static void AskToGiveUp(const std::string& what, std::function<void()> agreed);
  void OnStarted() override;

 private:
  void RenewFor(const Price& price, int index);
  const Item* item = nullptr;
  std::function<void()> callBack;
};
