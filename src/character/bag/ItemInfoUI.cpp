#include "character/bag/ItemInfoUI.h"

#include "data/Item.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "ui/ItemDetails.h"
#include "ui/ItemFacts.h"

static const RegisterComponent<ItemInfoUIMono> registered;

void ItemInfoUI::Show(int itemID, int index) {
  constexpr int LastAbove = 2;
  if (!ItemFacts::Exists(itemID)) return;
  Open("iteminfo", [=](ItemInfoUI& window) { window.itemId = itemID, window.lower = index > LastAbove; },
       {.once = true});
}

void ItemInfoUI::OnStarted() {
  constexpr float Above = 26, Below = -66;
  const Item& item = *Item::GetItemByID(itemId);
  View->Back->BindClick([this] { Close(); });
  const Ref<Rect> card = View->Card->GetRect();
  card->SetAnchoredPosition({card->AnchoredPosition().x, lower ? Below : Above});
  View->Name->Set(item.Name);
  View->Icon->SetSprite(ItemFacts::Icon(itemId));
  for (size_t i = 0; i < View->Stars.size(); ++i) View->Stars[i]->SetActive(static_cast<int>(i) < item.Color);
  View->Lv->Set(Format("LV {}", item.Level));
  View->Msg->Set(item.Desc);
  ItemDetails::OfOwn(itemId).UpDateProListShow(View->mProList);
  Tween::Scale(View->Card, 1, 0.2f).From(0.7f).Ease(OutBack);
}
