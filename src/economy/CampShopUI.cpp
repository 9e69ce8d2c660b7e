/*
 * Opens the camp shop and gives its goods list two menus, a filter for the player's own sex, and a
 * purchase step that goes through TishiBuyUI.
 */
#include "economy/CampShopUI.h"

#include "data/Role.h"
#include "economy/GoodsList.h"
#include "economy/TishiBuyUI.h"
#include "ui/Screens.h"

static const RegisterComponent<CampShopUIMono> view;
// Opens the shop by name; the number passed along is ignored.
static const Screens::Is screen("CampShopUI", [](int) { CampShopUI::Show(); });

void CampShopUI::Show() { Open("campshopui", {}, {.once = true}); }

void CampShopUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  View->mItemList->Open(
      {.menus = {{Shop_Tpye::阵营商店, Shop_Tpye02::阵营商店道具}, {Shop_Tpye::阵营商店, Shop_Tpye02::阵营商店钻石}},
       .takes = [](const Shop& shop) { return shop.Sex == Role::Sex(); },
       .buy = [](const Shop& shop) { TishiBuyUI::Show(&shop); }});
}
