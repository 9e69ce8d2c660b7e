#include "economy/VipUI.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "economy/RechargeUI.h"
#include "events/Goals.h"
#include "events/TaskBaseMono.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Says.h"
#include "ui/Screens.h"

static const RegisterComponent<VipUIMono> view;
static const Screens::Is screen("VipUI", [](int) { VipUI::Show(); });

void VipUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { Draw(), ShowGold(); });
  GameDelegateMgr::RegConfigChange(*this, [this] { Draw(); });
  Draw();
  ShowGold();
  View->mTabs->Open({});
  OpenAnimation();
}

void VipUI::ShowGold() {
  // Each is one of the packs of the other window.
  std::vector<std::pair<int, const Recharge*>> packs;
  for (const GoldShop& offer : GameCache::GoldShopDatas)
    for (const Recharge& pack : GameCache::Recharge)
      if (pack.type == 1 && pack.num == offer.Num) packs.emplace_back(offer.ID, &pack);
  View->mGold->SetOnInitializeItem([packs](const Ref<SceneObject>& node, int index) {
    const auto place = static_cast<size_t>(index);
    const auto& [offer, pack] = packs[place];
    RechargeItemMono& card = *node->Get<RechargeItemMono>();
    RechargeUI::Fill(card, *pack, place);
    card.BayBtn->BindClick([offer] {
      FightLinkUtil::Send("BuyGold", Json::Of({{"gsid", offer}}),
                          [](const Reply&) {});  // diamonds and grade come with pushes
    });
  });
  View->mGold->Init(static_cast<int>(packs.size()));
}

void VipUI::Draw() {
  const std::vector<Goal> grades = VipGifts();
  const int paid = GameCache::GameUserInfo->roleSocial->buy;
  const auto next = std::ranges::find_if(grades, [paid](const Goal& grade) { return paid < grade.aim; });
  const bool highest = next == grades.end();
  View->mLevel->Set(Format("V{}", highest ? std::ssize(grades) : next - grades.begin()));
  View->mNeed->Set(highest ? std::string("已达到最大等级")
                           : Format("再充值{}钻石可升级到V特权{}", next->aim - paid, next->id));
  View->mPaid->Set(highest ? Format("{}/-", paid) : Format("{}/{}", paid, next->aim));
  View->mFilled->SetFill(highest ? 1 : static_cast<float>(paid) / static_cast<float>(next->aim));
  ShowGoals(*View->mGrades, grades, [](const Goal& grade) {
    FightLinkUtil::Send("GetVipPackage", Json::Of({{"grade", grade.id}}), Says("领取成功！"));
  });
}
