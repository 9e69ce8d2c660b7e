#include "economy/GuildShopUI.h"

#include "data/Role.h"
#include "economy/GoodsList.h"
#include "economy/TishiBuyUI.h"
#include "ui/Screens.h"

static const Screens::Is screen("GuildShopUI", [](int) { GuildShopUI::Show(); });

void GuildShopUI::OnStarted() {
  View->mBackBtn->BindClick([this] { Close(); });
  const auto buy = [](const Shop& shop) { TishiBuyUI::Show(&shop); };
  constexpr Shop_Tpye Menu = Shop_Tpye::战队商店;
  View->mItemList->Open({.menus = {{Menu, Shop_Tpye02::三十天}, {Menu, Shop_Tpye02::七天}, {Menu, Shop_Tpye02::战队道具}},
                         .choose = buy,
                         .buy = buy});
}
