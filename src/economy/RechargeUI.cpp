/*
 * Lists the packs of type 1 and hands a purchase to the SDK manager. Nothing is updated at the
 * press: a change of currency runs LoadRechargeItem again, which sets up the rows anew and so
 * their doubling signs too. Fill turns one table row into one line.
 */
#include "economy/RechargeUI.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/scene/tween.h"
#include "net/ZOBRSDKManager.h"
#include "ui/ItemFacts.h"
#include "ui/Screens.h"

static const RegisterComponent<RechargeItemMono> row;
static const RegisterComponent<RechargeUIMono> view;
static const Screens::Is screen("RechargeUI", [](int) { RechargeUI::Show(); });

void RechargeUI::Show() { Open("rechargeui", {}, {.once = true}); }

void RechargeUI::OnStarted() {
  View->BackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->mVipBtn->BindClick([] { Screens::Open("VipUI"); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { LoadRechargeItem(); });
  LoadRechargeItem();
  OpenAnimation();
  Slides(View->InfoContent->Object(), {600, 0}, 0.4f, OutBack, InBack);
}

void RechargeUI::LoadRechargeItem() {
  constexpr int InThisWindow = 1;
  std::vector<const Recharge*> packs;
  for (const Recharge& pack : GameCache::Recharge)
    if (pack.type == InThisWindow) packs.push_back(&pack);
  // Rows may be drawn after this method has ended, so the callback holds its own copy of the
  // pointers.
  View->InfoContent->SetOnInitializeItem([packs](const Ref<SceneObject>& node, int index) {
    Fill(*node->Get<RechargeItemMono>(), *packs[static_cast<size_t>(index)]);
  });
  View->InfoContent->Init(static_cast<int>(packs.size()));
}

void RechargeUI::Fill(RechargeItemMono& line, const Recharge& pack) {
  // hasBuyItems is a text in which each bought ID ends with a semicolon, so the sign goes once
  // this pack's ID stands there.
  const bool twice =
      pack.isdouble == 1 && !Contains(GameCache::GameUserInfo->roleSocial->hasBuyItems, pack.ItemId + ";");
  line.NumShow->Set(std::to_string(pack.num));
  line.DoubleImg->SetActive(twice);
  std::string gifts = pack.givenum > 0 ? Format("{}钻石", pack.givenum) : std::string();
  // 60 diamonds and one extra of 2 read as 另送60钻石、2 followed by the item's name; without diamonds
  // the first extra has no separator.
  for (const RewardStruct& extra : pack.GetExtendItem().mData)
    gifts += Format("{}{}{}", std::string_view(gifts.empty() ? "" : "、"), extra.Num, ItemFacts::Name(extra.ID));
  line.mGift->Set(gifts.empty() ? gifts : "另送" + gifts);
  line.Price->Set(Format("￥{}", pack.Price));
  // Pack 3 lights the first three pictures.
  for (size_t i = 0; i < line.mDiamonds.size(); ++i) line.mDiamonds[i]->SetActive(static_cast<int>(i) < pack.ID);
  line.BayBtn->BindClick([id = pack.ItemId, price = pack.Price] {
    Debuger::Log("花费{} 购买{}", price, id);
    ZOBRSDKManager::Instance->Recharge(id);
  });
}
