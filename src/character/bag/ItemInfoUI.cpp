/*
 * Shows one item on a card with its stars, level, description and property bars. Show turns the
 * place's index into a choice between two heights, and OnStarted fills the card and lets it spring
 * up to full size.
 */
#include "character/bag/ItemInfoUI.h"

#include "core/SettingUtil.h"
#include "data/Item.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "ui/ItemDetails.h"
#include "ui/ItemFacts.h"

static const RegisterComponent<ItemInfoUIMono> registered;

// Clothes fill the bars of this card sooner than those of the bag.
static constexpr std::pair<std::string_view, int> FullBars[] = {{"移动速度", SettingUtil::AttributeMaxSpeed},
                                                                {"复活时间", SettingUtil::AttributeMaxSafetime},
                                                                {"能量回复", SettingUtil::AttributeMaxEnergy},
                                                                {"回墨效率", SettingUtil::AttributeMaxRecover},
                                                                {"耗墨效率", SettingUtil::AttributeMaxInk}};

void ItemInfoUI::Show(int itemID, int index) {
  // Indexes 0 to 2 get the upper card and those from 3 on the lower one.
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
  // Only the height is set; x stays as the layout has it.
  card->SetAnchoredPosition({card->AnchoredPosition().x, lower ? Below : Above});
  View->Name->Set(item.Name);
  View->Icon->SetSprite(ItemFacts::Icon(itemId));
  // With a Color of 3 the first three stars are lit and the rest are hidden.
  for (size_t i = 0; i < View->Stars.size(); ++i) View->Stars[i]->SetActive(static_cast<int>(i) < item.Color);
  View->Lv->Set(Format("LV {}", item.Level));
  View->Msg->Set(item.Desc);
  ItemDetails details = ItemDetails::OfOwn(itemId);
  // The details are a local copy, so changing `full` affects this card alone. It has to happen
  // before the bars are drawn below. A bar whose name isn't in FullBars keeps its own maximum.
  for (ItemDetails::Bar& bar : details.bars)
    for (const auto& [name, full] : FullBars)
      if (bar.name == name) bar.full = static_cast<float>(full);
  details.UpDateProListShow(View->mProList);
  Tween::Scale(View->Card, 1, 0.2f).From(0.7f).Ease(OutBack);
}
