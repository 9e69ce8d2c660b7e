/*
 * Keeps a label in step with what the player owns. SetItem and both change callbacks end in
 * CurrencyChangeCallBack, which reads the count afresh, so no caller has to pass an amount.
 * OnStarted finds the label first, because the count is written straight to it.
 */
#include "ui/Balance.h"

#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<Balance> registered;

void Balance::OnStarted() {
  if (!label) label = Get<Text>();
  GameDelegateMgr::RegCurrencyChange(*this, [this] { CurrencyChangeCallBack(); });
  GameDelegateMgr::RegItemChange(*this, [this](const auto&) { CurrencyChangeCallBack(); });
  SetItem(item);
  if (!icon) return;
  Object().GetOrAdd<UIWrapper>()->BindClick([this] {
    item == static_cast<int>(Item_ID::钻石) ? Screens::Open("RechargeUI") : Screens::Open("CoinPropertyUI", item);
  });
}

void Balance::SetItem(int next) {
  item = next;
  if (icon)
    if (auto picture = ItemFacts::Icon(item)) icon->SetSprite(std::move(picture));
  if (label) CurrencyChangeCallBack();
}

void Balance::CurrencyChangeCallBack() {
  const Item* const row = Item::GetItemByID(item);
  // An item without a row counts as no money, so its number goes out in the plain format.
  const bool isMoney = row && row->Type == static_cast<int>(TbItemType::货币);
  label->Set(before + Format(isMoney ? "{:D7}" : "{}", ItemFacts::Owned(item)));
}
