/*
 * Shows which grade the player's recharging has reached and sells diamonds. Draw works out the
 * level, the progress bar and the gifts from the sum paid and the grades' aims, while ShowGold
 * lists the offers. Both run again on each currency change, which is how a finished purchase
 * reaches the window.
 */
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
  // The row callback owns this copy, so its indexes stay valid if the cached offers change while
  // the window is open.
  std::vector<GoldShop> offers(GameCache::GoldShopDatas.begin(), GameCache::GoldShopDatas.end());
  // Counted before the vector is moved into the callback, which leaves it unusable for this.
  const auto count = static_cast<int>(offers.size());
  View->mGold->SetOnInitializeItem([offers = std::move(offers)](const Ref<SceneObject>& node, int index) {
    const auto place = static_cast<size_t>(index);
    const GoldShop& offer = offers[place];
    RechargeItemMono& card = *node->Get<RechargeItemMono>();
    card.NumShow->Set(Format("+{}", offer.Num));
    card.Price->Set(Format("¥{}", offer.Num / 10));
    card.DoubleImg->SetActive(false);
    card.mGift->Set("");
    // The first offer lights one diamond, the third lights three, up to as many as the card has.
    for (size_t i = 0; i < card.mDiamonds.size(); ++i) card.mDiamonds[i]->SetActive(i <= place);
    card.BayBtn->BindClick([id = offer.ID] {
      FightLinkUtil::Send("BuyGold", Json::Of({{"gsid", id}}), [](const Reply&) {});  // diamonds come with a push
    });
  });
  View->mGold->Init(count);
}

void VipUI::Draw() {
  const std::vector<Goal> grades = VipGifts();
  const int paid = GameCache::GameUserInfo->roleSocial->buy;
  // Finds the first grade not yet reached, which needs the aims in rising order. With aims of 100,
  // 500 and 1000 and 600 paid, it stops at index 2: the level is V2 and 400 are still to go.
  const auto next = std::ranges::find_if(grades, [paid](const Goal& grade) { return paid < grade.aim; });
  const bool highest = next == grades.end();
  View->mLevel->Set(Format("V{}", highest ? std::ssize(grades) : next - grades.begin()));
  View->mNeed->Set(highest ? std::string("已达到最大等级")
                           : Format("再充值{}钻石可升级到V特权{}", next->aim - paid, next->id));
  View->mPaid->Set(highest ? Format("{}/-", paid) : Format("{}/{}", paid, next->aim));
  // At the highest grade `next` is the end and must not be read, hence the test here and above.
  View->mFilled->SetFill(highest ? 1 : static_cast<float>(paid) / static_cast<float>(next->aim));
  ShowGoals(*View->mGrades, grades, [](const Goal& grade, OnReply then) {
    FightLinkUtil::Send("GetVipPackage", Json::Of({{"grade", grade.id}}), Says("领取成功！", std::move(then)));
  });
}
