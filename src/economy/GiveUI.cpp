/*
 * Opens the gift centre, which is a GoodsList narrowed to goods that may be given, beside a figure
 * that tries them on. The sex tab drives both: ShowSex stores the choice, dresses the figure and
 * refreshes the list, whose filter reads the same field. The window can lie over ShopUI2 or stand
 * alone, and ShopUI2::Instance decides which way it opens and closes.
 */
#include "economy/GiveUI.h"

#include "data/CharacterRecords.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Role.h"
#include "economy/ShopUI2.h"
#include "ui/AudioManager.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Screens.h"

static const RegisterComponent<GiveUIMono> view;
static const Screens::Is screen("GiveUI", [](int menu) { GiveUI::Show(static_cast<Shop_Tpye>(menu)); });

void GiveUI::Show(Shop_Tpye) {
  if (GameCache::GameUserInfo->roleInfo->level < OpensAtLevel)
    return Msg::ShowMsgErr(Format("{}级开放赠礼中心", OpensAtLevel));
  Open("giveui", {}, {.once = true});
}

void GiveUI::OnStarted() {
  constexpr int MayBeGiven = 1;
  const auto fits = [this](const Shop& shop) {
    return shop.Give == MayBeGiven && shop.OnSale() && (shop.Sex == sex || shop.Sex == static_cast<int>(GameSex::通用));
  };
  // Set before the list opens, because the filter reads this field each time it runs.
  sex = Role::Sex();
  View->mGoods->Open({.menus = {{Shop_Tpye::热卖}, {Shop_Tpye::武器}, {Shop_Tpye::时装}, {Shop_Tpye::道具}},
                      .prices = &Shop::GivePrices,
                      .takes = fits,
                      .choosesFirst = true,
                      .choose =
                          [this](const Shop& shop) {
                            if (ItemFacts::IsEquipment(shop.ItemId)) View->ModelImg->ChangeAnimation(shop.ItemId);
                          },
                      .buy = [](const Shop& shop) { Screens::Open("TishiGiveUI", shop.ID); }});
  // Tabs count from 0 and sexes from 1, so tab 0 stands for sex 1 and tab 1 for sex 2.
  View->mSex->Open([this](int tab) { ShowSex(tab + 1); }, sex == 1 ? 0 : 1);
  View->Refre->BindClick([this] { View->ModelImg->ChangeAnimation(0); });
  View->TopRightJewelAdd->BindClick([] { Screens::Open("RechargeUI"); });
  View->TopRightBack->BindClick(
      [this] {
        // CloseGive goes first, since it looks at ShopUI2::Instance to choose between closing at
        // once and closing with the animation.
        CloseGive();
        if (ShopUI2::Instance) ShopUI2::Instance->Close();
      },
      false);
  View->TopShopBack->BindClick(
      [this] {
        CloseGive();
        if (!ShopUI2::Instance) ShopUI2::Show(0, Shop_Tpye::武器);
      },
      false);
  AudioManager::ChangeMusic(AudioName::商店);
  if (ShopUI2::Instance) return;  // it lies over the shop as if it were a part of it
  OpenAnimation();
  Slides(View->mGoods->MenuType->Object(), {0, -100}, 0.4f, OutBack, InBack);
}

// A figure in the clothes that everybody begins with.
void GiveUI::ShowSex(int next) {
  sex = next;
  RoleInfo person;
  person.sex = sex;
  person.color = GameCache::GameUserInfo->roleInfo->color;
  person.eyeColor = GameCache::GameUserInfo->roleInfo->eyeColor;
  // The starting hero's row is 100 plus the sex, so sex 2 takes its clothes from row 102; without
  // that row the figure keeps RoleInfo's defaults.
  if (const Hero* const start = GameCache::HeroDatas.Find(100 + sex))
    person.TireId = start->TireId, person.ClothId = start->ClothId, person.ShoesId = start->ShoesId;
  View->ModelImg->Show(CharacterLook::Of(person));
  View->mGoods->Refresh();
}

void GiveUI::CloseGive() {
  AudioManager::PlayAudio(AudioName::返回);
  if (ShopUI2::Instance) return Close();
  CloseAnimation([this] { Close(); });
}
