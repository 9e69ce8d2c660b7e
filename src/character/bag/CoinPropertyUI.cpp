/*
 * Shows the icon, name, amount and description of one item on a card, whose two buttons both close
 * it.
 */
#include "character/bag/CoinPropertyUI.h"

#include "data/Item.h"
#include "engine/ui/widgets.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"

static const RegisterComponent<CoinPropertyUIMono> registered;
static const Screens::Is screen("CoinPropertyUI", [](int item) { CoinPropertyUI::Show(item, ItemFacts::Owned(item)); });

void CoinPropertyUI::Show(int itemID, int num) {
  // OnStarted dereferences the item's row, so an unknown id must not get that far.
  if (!ItemFacts::Exists(itemID)) return;
  Open("coinproperty", [=](CoinPropertyUI& window) { window.itemId = itemID, window.num = num; }, {.once = true});
}

void CoinPropertyUI::OnStarted() {
  View->icon->SetSprite(ItemFacts::Icon(itemId));
  View->Name->Set(ItemFacts::Name(itemId));
  View->num->Set(Format("x{}", num));
  View->Msg->Set(Item::GetItemByID(itemId)->Desc);
  for (const Ref<UIWrapper>& way : {View->Back, View->Btn})
    way->BindClick([this] { CloseByScale([this] { Close(); }); });
  OpenByScale();
}
