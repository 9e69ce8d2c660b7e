/*
 * Renews an item for a price or gives it up. Show turns away what can't be renewed, OnStarted
 * spreads the prices over the buttons, and RenewFor pays and then asks the server. The back button
 * is no plain close: it asks first, and agreeing gives the item up.
 */
#include "economy/XufeiUI.h"

#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/TishiSelectUI.h"

static const RegisterComponent<XufeiUIMono> view;
static const Screens::Is screen("XufeiUI", [](int item) { XufeiUI::Show(item); });

void XufeiUI::Show(int itemId, std::function<void()> callBack) {
  constexpr int Never = 2;
  const Item* const item = Item::GetItemByID(itemId);
  if (!item) return;
  // For such an item renewprices holds the message to show, not prices.
  if (item->renewtype == Never) return Msg::ShowMsgErr(item->renewprices);
  Open("xufei", [=](XufeiUI& dialog) {
    dialog.item = item;
    dialog.callBack = callBack;
  });
}

void XufeiUI::OnStarted() {
  View->mItem->Refresh(item->ID, 1, 0);
  const std::vector<Price>& prices = item->RenewPriceDataList;
  // A single price is the right one, and the server counts it so.
  const size_t first = prices.size() == 1 ? 1 : 0;
  for (size_t i = 0; i < View->mBuyBtns.size(); ++i) {
    // With one price, button 0 is hidden and button 1 shows prices[0]. With two, buttons 0 and 1
    // show them in order. Testing i first keeps the unsigned difference from wrapping.
    const bool shown = i >= first && i - first < prices.size();
    View->mBuyBtns[i]->SetShow(shown);
    if (!shown) continue;
    const Price& price = prices[i - first];
    View->mPrices[i]->Show(price, item->ID);
    // What goes to the server is the button's place, so a single price is sent as 1.
    View->mBuyBtns[i]->BindClick([this, price, i] { RenewFor(price, static_cast<int>(i)); });
  }
  View->mBack->BindClick([this] {
    AskToGiveUp(Format("<color=#6BF3F3>{}</color>", item->Name), [self = Ref(this)] {
      // The question may outlast the dialog.
      if (!self) return;
      ServerAPI::ItemOPXufei(GiveUp, std::to_string(self->item->ID), 0);
      self->Close();
    });
  });
  OpenAnimation();
}

void XufeiUI::AskToGiveUp(const std::string& what, std::function<void()> agreed) {
  TishiSelectUI::Choose(Format("关闭续费界面，{}将被<color=#D76546>删除</color>", what), {}, std::move(agreed),
                        "返回续费", "确定");
}

void XufeiUI::RenewFor(const Price& price, int index) {
  Pay(*this, price, "购买此商品", [this, index] {
    ServerAPI::ItemOPXufei(Renew, std::to_string(item->ID), index, {*this, [this](const Reply& reply) {
                                                                      if (!reply) return;
                                                                      // The callback belongs to the dialog, so it runs
                                                                      // before Close.
                                                                      if (callBack) callBack();
                                                                      Close();
                                                                      Msg::ShowMsgSucc("购买成功！");
                                                                    }});
  });
}
