/*
 * Shows one item's name, pictures, description, values and skills beside a figure that tries it
 * on. Show keeps the ID in the window, and OnStarted reads everything from it.
 */
#include "economy/ItemPropertyUI.h"

#include "data/Item.h"
#include "engine/ui/widgets.h"
#include "figures/TryOn.h"
#include "ui/ItemDetails.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<ItemPropertyUIMono> registered;
static const Screens::Is screen("ItemPropertyUI", ItemPropertyUI::Show);

void ItemPropertyUI::Show(int itemID) {
  const Item* const item = Item::GetItemByID(itemID);
  if (!item || UITool::GetItemIsMoneyType(*item)) return;
  Open("itempropertyui", [itemID](ItemPropertyUI& window) { window.itemId = itemID; });
}

void ItemPropertyUI::OnStarted() {
  for (const Ref<UIWrapper>& way : {View->mBack, View->mClose}) way->BindClick([this] { Close(); });
  // Show turns unknown IDs away before opening, so the row is there.
  const Item& item = *Item::GetItemByID(itemId);
  View->mName->Set(item.Name);
  for (const Ref<Image>& picture : {View->mIcon, View->mLarge}) picture->SetSprite(ItemFacts::Icon(itemId));
  View->mAboutWhat->Set(UITool::GetItemIsDressNoSuit(item) || item.Is(TbItemSubType1::套装) ? "装备说明" : "物品说明");
  View->mAboutWhat->Object().SetActive(!item.Is(TbItemSubType1::武器));
  UITool::SetScrolledText(View->mAbout, item.Desc);
  const ItemDetails details = ItemDetails::Of(itemId);
  // The large picture gives way to the details: two bars and no skills leave it visible, a third
  // bar or any skill hides it.
  View->mLarge->Object().SetActive(details.skills.empty() && details.bars.size() < 3);
  details.UpDateProListShow(View->mProList);
  details.ShowSkills(View->mSkillList);
  View->mModel->Show();
  View->mModel->ChangeAnimation(itemId);
}
