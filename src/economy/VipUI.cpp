#include "economy/VipUI.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "events/Goals.h"
#include "events/TaskBaseMono.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Screens.h"

static const RegisterComponent<GoldShopMono> row;
static const RegisterComponent<VipUIMono> view;
static const Screens::Is screen("VipUI", [](int) { VipUI::Show(); });

void VipUI::OnStarted() {
  View->mBackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] { Draw(); });
  GameDelegateMgr::RegConfigChange(*this, [this] { Draw(); });
  Draw();
  ShowGold();
  View->mTabs->Open({});
  OpenAnimation();
}

void VipUI::ShowGold() {
  constexpr int Tenths = 10;
  std::vector<const GoldShop*> packs;
  for (const GoldShop& pack : GameCache::GoldShopDatas) packs.push_back(&pack);
  View->mGold->SetOnInitializeItem([packs](const Ref<SceneObject>& node, int index) {
    const GoldShop& pack = *packs[static_cast<size_t>(index)];
    const GoldShopMono& card = *node->Get<GoldShopMono>();
    card.mNum->Set(Format("+{}", pack.Num));
    card.mPrice->Set(Format("¥{}", pack.Num / Tenths));
    card.mBtn->BindClick([id = pack.ID] {
      FightLinkUtil::Send("BuyGold", Json::Of({{"gsid", id}}), [](const Reply&) {});  // diamonds and grade come with pushes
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
  View->mNeed->Set(highest ? std::string("已达到最大等级") : Format("再充值{}钻石可升级到V特权{}", next->aim - paid, next->id));
  View->mPaid->Set(highest ? Format("{}/-", paid) : Format("{}/{}", paid, next->aim));
  View->mFilled->SetFill(highest ? 1 : static_cast<float>(paid) / static_cast<float>(next->aim));
  ShowGoals(*View->mGrades, grades, [](const Goal& grade) {
    FightLinkUtil::Send("GetVipPackage", Json::Of({{"grade", grade.id}}), [](const Reply&) {});
  });
}
