/*
 * Shows the login gifts as a row of days and lets a figure wear the gift of one of them.
 * RefreshInfo reads the goals into a shared list, fills the cards and picks the day to present;
 * Press looks the goal up in that list and either claims it or says why it can't be had. The list
 * is read again only when a config change is announced.
 */
#include "events/daily/ActLoginWeekUI.h"

#include "data/GameDelegateMgr.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/FunctionButton.h"
#include "ui/Msg.h"
#include "ui/OpenGift.h"
#include "ui/Screens.h"

static const RegisterComponent<ActLoginWeekMono> view;
static const Screens::Is screen("ActLoginWeekUI", [](int) { ActLoginWeekUI::Show(); });

static constexpr int LoginDays = 6;  // of the rewards' table

// Until all of it was taken.
static const FunctionButton::While button("loginweek",
                                          [] { return !std::ranges::all_of(RewardGoals(LoginDays), &Goal::claimed); });

void ActLoginWeekUI::Show() { Open("actloginweek", {}, {.once = true}); }

void ActLoginWeekUI::OnStarted() {
  View->Back->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->InfoModelImg->Show();
  // Has to exist before the first RefreshInfo, which decides whether it shows.
  sevenDayEff = EffectRecoveryManager::ShowOn(View->mDays.back()->mItem->Object(),
                                              EffectRecoveryManager::GetEffectObject("Aim_Light_7T"));
  EffectRecoveryManager::ShowOn(Object(), EffectRecoveryManager::GetEffectObject("Stars_7t"));
  GameDelegateMgr::RegConfigChange(*this, [this] { RefreshInfo(); });
  RefreshInfo();
  Slides(View->ArrowImgTrf, {600, 0}, 0.4f, OutBack, InBack);
  OpenAnimation();
}

void ActLoginWeekUI::RefreshInfo() {
  days = RewardGoals(LoginDays);
  for (size_t i = 0; i < View->mDays.size(); ++i) {
    View->mDays[i]->Object().SetActive(i < days.size());
    if (i >= days.size()) continue;
    // The card holds the index, not the goal, so a press judges the day by the list as it stands
    // then.
    View->mDays[i]->Fill(days[i], [this, i] { Press(static_cast<int>(i)); });
    if (days[i].Is() == ClaimState::Ready) View->mDays[i]->mDay->Set("领取");
  }
  // Testing for an empty list first keeps back() from being called on one.
  if (sevenDayEff) sevenDayEff->SetActive(days.empty() || !days.back().claimed);
  // Today's, else the next one, else the last.
  const auto next = std::ranges::find_if(days, [](const Goal& goal) { return goal.Is() != ClaimState::Claimed; });
  // When all are claimed, next is the end of the list and min leads back to the last day: of
  // seven, 7 becomes 6.
  if (!days.empty()) Present(static_cast<int>(std::min<ptrdiff_t>(next - days.begin(), std::ssize(days) - 1)));
}

void ActLoginWeekUI::Press(int index) {
  const Goal& day = days[static_cast<size_t>(index)];
  // A ready day goes straight to its claim; any other is shown on the figure before the message.
  if (day.Is() != ClaimState::Ready) Present(index);
  switch (day.Is()) {
    case ClaimState::Ready:
      return ServerAPI::RewardOP(LoginDays, day.id, OpenGift::On(View->mDays[static_cast<size_t>(index)]->Object()));
    case ClaimState::Claimed:
      return Msg::ShowMsgErr("您已领取过该奖励哦!");
    case ClaimState::Going:
      if (!day.rewards.empty()) Screens::Open("ItemPropertyUI", day.rewards[0].ItemId);
      return Msg::ShowMsgColor(Format("登录第{}天可领取哦!", day.aim), {{std::to_string(day.aim), 6}});
  }
}

void ActLoginWeekUI::Present(int index) {
  const Goal& day = days[static_cast<size_t>(index)];
  View->InfoLeftLoginDay->Set(Format("第{}天", day.aim));
  // A day without rewards changes the caption but leaves the figure as it was.
  if (!day.rewards.empty()) View->InfoModelImg->ChangeAnimation(day.rewards[0].ItemId);
}
