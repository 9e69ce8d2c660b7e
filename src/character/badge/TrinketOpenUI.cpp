/*
 * Shows two pop-ups that lead into one another. The level-up leads on to the badge window or back
 * to the offer, and either way records the present card as the last one seen. The offer closes by
 * its button or once the purchase shows after a currency change, and then runs its callback if it
 * was given one.
 */
#include "character/badge/TrinketOpenUI.h"

#include "character/badge/TrinketUI.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "net/ZOBRSDKManager.h"
#include "ui/Screens.h"
#include "ui/ShowItemBaseMono.h"
#include "ui/UITool.h"

static const RegisterComponent<TrinketOfferMono> registered;
static const Screens::Is levelUp("TrinketLevelUpUI", [](int) { TrinketLevelUpUI::Show(); });

void TrinketLevelUpUI::Show(std::function<void()> closed) {
  Open("trinketlevelupui", [closed = std::move(closed)](TrinketLevelUpUI& window) { window.CloseCallBack = closed; },
       {.once = true});
}

void TrinketLevelUpUI::OnStarted() {
  const RoleSocial& social = *GameCache::GameUserInfo->roleSocial;
  const BadgeState badge = BadgeState::Now();
  // Without an earlier card the old level reads 0.
  View->mLastLevel->Set(std::to_string(social.LastMonthCard ? social.LastMonthCard->vipLevel : 0));
  View->mCurLevel->Set(std::to_string(badge.level));
  const std::vector<RewardShowData> rewards = badge.Unclaimed(true, badge.hasCard);
  FillRewards(View->mItemList, rewards);
  View->mOpenText->Set(rewards.empty() ? "去看看" : "去领取");
  if (rewards.empty()) View->mLevelObj->SetLocalPosition({0, -75, 0});  // in the middle
  View->mOpenBtn->BindClick([this] { OnClickOpen(); });
  View->mBackBtn->BindClick([this] { OnClickBack(); });
}

void TrinketLevelUpUI::OnClickOpen() {
  TrinketUI::Show();
  OnClose();
}

void TrinketLevelUpUI::OnClickBack() {
  // The callback travels on to the offer, which runs it when it closes; this window doesn't call
  // it.
  TrinketOpenUI::Show(CloseCallBack);
  OnClose();
}

void TrinketLevelUpUI::OnClose() {
  RoleSocial& social = *GameCache::GameUserInfo->roleSocial;
  // A copy, so that later changes to the current card leave it alone; the next level-up shows it
  // as the level before. CurMonthCard must not be null here.
  social.LastMonthCard = Own<MonthCardData>::Make(*social.CurMonthCard);
  Close();
}

void TrinketOpenUI::Show(std::function<void()> closed) {
  if (UITool::IsMonthCardVip()) return;
  Open("trinketopenui", [closed = std::move(closed)](TrinketOpenUI& window) { window.CloseCallBack = closed; },
       {.once = true});
}

void TrinketOpenUI::OnStarted() {
  FillRewards(View->mItemList, BadgeState::Now().Unclaimed(false, true));
  View->mOpenBtn->BindClick([] { ZOBRSDKManager::Instance->Recharge(std::string(EnumUtil::MonthcardItemId)); });
  View->mBackBtn->BindClick([this] { OnClickBack(); });
  GameDelegateMgr::RegCurrencyChange(*this, [this] {
    if (UITool::IsMonthCardVip()) OnClickBack();  // it was bought
  });
}

void TrinketOpenUI::OnClickBack() {
  Close();
  if (CloseCallBack) CloseCallBack();
}
