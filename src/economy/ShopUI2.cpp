#include "economy/ShopUI2.h"

#include "core/AudioManager.h"
#include "economy/GoodsList.h"
#include "economy/TishiBuyUI.h"
#include "ui/Screens.h"
#include "ui/TryOn.h"

static const RegisterComponent<ShopUI2Mono> view;
static const Screens::Is screen("ShopUI2", [](int menu) { ShopUI2::Show(0, static_cast<Shop_Tpye>(menu)); });

void ShopUI2::OnStarted() {
  View->ModelImg->Show();
  View->mGoods->Open({.menus = {{Shop_Tpye::热卖}, {Shop_Tpye::武器}, {Shop_Tpye::时装}, {Shop_Tpye::套装}, {Shop_Tpye::道具}},
                      .newFirst = true,
                      .choose = [this](const Shop& shop) { View->ModelImg->Try(shop.ItemId); },
                      .buy = [](const Shop& shop) { TishiBuyUI::Show(&shop); }});
  View->TopRightBack->BindClick([this] { CloseShop(); }, false);
  View->Refre->BindClick([this] { View->ModelImg->Try(0); });
  View->TopRightJewelAdd->BindClick([] { Screens::Open("RechargeUI"); });
  View->GiveBtn->BindClick([] { Screens::Open("GiveUI"); });
  View->DBCBtn->BindClick([] { Screens::Open("ShootingRange"); });
  AudioManager::ChangeMusic(AudioName::商店);
  OpenAnimation();
}

void ShopUI2::CloseShop() {
  AudioManager::PlayAudio(AudioName::返回);
  CloseAnimation([this] { Close(); });
}
