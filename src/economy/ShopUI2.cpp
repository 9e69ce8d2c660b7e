/*
 * Runs the shop: a GoodsList beside a figure that tries on what is pressed. The list calls back
 * with the goods, TryIt dresses the figure and updates the icons of worn parts, and TishiBuyUI
 * takes over the purchase. Turning to another menu tries on the player's own item of the kind that
 * the menu begins with, and a change of equipment runs TryIt with item 0.
 */
#include "economy/ShopUI2.h"

#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "economy/GoodsList.h"
#include "economy/TishiBuyUI.h"
#include "engine/ui/widgets.h"
#include "figures/TryOn.h"
#include "ui/AudioManager.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<ShopUI2Mono> view;
static const Screens::Is screen("ShopUI2", [](int menu) { ShopUI2::Show(0, static_cast<Shop_Tpye>(menu)); });

void ShopUI2::OnStarted() {
  View->ModelImg->Show();
  View->mGoods->Open(
      {.menus = {{Shop_Tpye::热卖}, {Shop_Tpye::武器}, {Shop_Tpye::时装}, {Shop_Tpye::套装}, {Shop_Tpye::道具}},
       .newFirst = true,
       .turned = [this](const Shop& first) { TryOwn(first.ItemId); },
       .choose =
           [this](const Shop& shop) {
             if (ItemFacts::IsEquipment(shop.ItemId)) TryIt(shop.ItemId);
             TishiBuyUI::Show(&shop);  // the figure stays in sight beside it
           }});
  GameDelegateMgr::RegEquipChange(*this, [this] { TryIt(0); });
  TryIt(0);
  View->TopRightBack->BindClick([this] { CloseShop(); }, false);
  View->Refre->BindClick([this] { TryIt(0); });
  View->TopRightJewelAdd->BindClick([] { Screens::Open("RechargeUI"); });
  View->GiveBtn->BindClick([] { Screens::Open("GiveUI"); });
  View->DBCBtn->BindClick([] { Screens::Open("ShootingRange"); });
  AudioManager::ChangeMusic(AudioName::商店);
  OpenAnimation();
  Slides(View->mGoods->MenuType->Object(), {0, -100}, 0.4f, OutBack, InBack);
}

void ShopUI2::TryIt(int itemId) {
  View->ModelImg->ChangeAnimation(itemId);
  // Read after ChangeAnimation, so the icons follow what the figure now wears.
  const UserEquipeds worn = View->ModelImg->Look().worn;
  // The order must match the slots in mWorn, which are paired by index.
  const int parts[] = {worn.WeaponID, worn.TireID, worn.ClothID, worn.ShoesID, worn.PendantID};
  for (size_t i = 0; i < View->mWorn.size() && i < std::size(parts); ++i) {
    auto icon = ItemFacts::Icon(parts[i]);
    // A part without an icon shows its slot's Kind node instead.
    View->mWorn[i]->Object().SetActive(icon != nullptr);
    View->mWorn[i]->Object().Parent()->Find("Kind")->SetActive(!icon);
    if (icon) View->mWorn[i]->SetSprite(std::move(icon));
  }
}

// What the player himself wears in the place of this.
void ShopUI2::TryOwn(int itemId) {
  const Item* const other = Item::GetItemByID(itemId);
  // Nothing changes if the first item is unknown or the player wears nothing of its Subtype1.
  for (const int own : UITool::GetCharacterEquipList())
    if (const Item* const item = Item::GetItemByID(own); item && other && item->Subtype1 == other->Subtype1) TryIt(own);
}

void ShopUI2::Show(float, Shop_Tpye) { Open("shopui2", {}, {.once = true}); }

void ShopUI2::CloseShop() {
  AudioManager::PlayAudio(AudioName::返回);
  // Close is handed to the animation, so that the window isn't gone before it has played.
  CloseAnimation([this] { Close(); });
}
