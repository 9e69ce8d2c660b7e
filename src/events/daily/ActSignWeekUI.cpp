/*
 * Shows a week of signing in and lets the player sign for today. Ask fetches the week, the day and
 * whether today is signed; Draw builds the cards from these three, and Sign changes only the last
 * of them, once the server has agreed. Draw also runs before the first answer, so the cards are
 * filled while it is awaited.
 */
#include "events/daily/ActSignWeekUI.h"

#include "data/AchieveCmdKey.h"
#include "data/GameDelegateMgr.h"
#include "engine/scene/tween.h"
#include "net/ServerAPI.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Msg.h"
#include "ui/OpenGift.h"
#include "ui/Screens.h"

static const RegisterComponent<ActSignWeekUIMono> view;
static constexpr float Dark = 0.5f;  // one can still see
static const Screens::Is screen("ActSignWeekUI", [](int) { ActSignWeekUI::Show(); });

void ActSignWeekUI::Show() { Open("actsignweek", {}, {.once = true}); }

void ActSignWeekUI::OnStarted() {
  View->BackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->StateBtn->BindClick([this] { Sign(); });
  for (const Ref<DayRewardMono>& item : View->ActSignWeekItem)
    EffectRecoveryManager::ShowOn(item->mReady, EffectRecoveryManager::GetEffectObject("ui_qd"));
  Draw();
  Ask();
  GameDelegateMgr::RegDayTaskChange(*this, [this](const Json& changed) {
    if (changed.Has(AchieveCmdKey::Refush)) Ask();  // a new day
  });
  // The flicker and the last card's glow wait for the end of the opening animation.
  OpenAnimation([this] {
    Run(LampEff());
    EffectRecoveryManager::ShowOn(View->ActSignWeekItem.back()->Object(),
                                  EffectRecoveryManager::GetEffectObject("ui_qd_7"));
  });
}

// It flickers before it stays on.
Routine ActSignWeekUI::LampEff() {
  // Each pair is a share of Dark and the seconds to hold it: 0.6 gives an alpha of 0.3 for a tenth
  // of a second, and 1 gives the full 0.5, from which the lamp image fades out at the end.
  constexpr std::pair<float, float> Flicker[] = {{0.6f, 0.1f}, {1, 0.2f},     {0.5f, 0.01f},
                                                 {1, 0.01f},   {0.5f, 0.01f}, {1, 0.3f}};
  for (const auto& [dark, seconds] : Flicker) {
    View->LampImg->SetAlpha(dark * Dark);
    co_await Seconds(seconds);
  }
  Tween::Fade(View->LampImg->Object(), 0, 0.2f);
}

void ActSignWeekUI::Ask() {
  constexpr int Request = 12;
  ServerAPI::RewardOP(Request, 0, {*this, [this](const Reply& reply) {
                                     // A failed reply leaves the fields as they were; if the day
                                     // is still 0, the next press on the button asks again.
                                     if (!reply) return;
                                     week = reply["week"].Int(), day = reply["day"].Int();
                                     isSign = reply["isSign"].Int() == 1;
                                     Draw();
                                   }});
}

void ActSignWeekUI::Draw() {
  const std::vector<Goal> days = SignWeek(week, day, isSign);
  for (size_t i = 0; i < View->ActSignWeekItem.size(); ++i) {
    if (i >= days.size()) continue;
    const bool today = days[i].Is() == ClaimState::Ready;
    const int item = days[i].rewards.empty() ? 0 : days[i].rewards[0].ItemId;
    // The press keeps the meaning that the card had when it was drawn, so Draw has to follow every
    // change of the three fields.
    View->ActSignWeekItem[i]->Fill(days[i], [=, this] { today ? Sign() : Screens::Open("ItemPropertyUI", item); });
  }
  (*View->StateBtn)["Text"]->SetText(isSign ? "已签到" : "签到");
}

void ActSignWeekUI::Sign() {
  // Has to be tested first: day - 1 is the card's index below, so day 1 is card 0 and day 0 would
  // fall outside.
  if (day == 0) return Ask();  // the answer was lost
  if (isSign) return Msg::ShowMsgErr("今日已签到");
  constexpr int Request = 1;
  const OnReply sparks = OpenGift::On(View->ActSignWeekItem[static_cast<size_t>(day - 1)]->Object());
  ServerAPI::RewardOP(Request, 0, {*this, [this, sparks](const Reply& reply) {
                                     // Called by hand, since the window has work of its own after
                                     // it. The sparks get the reply whether it succeeded or not,
                                     // but only a good one marks the day as signed and redraws.
                                     sparks(reply);
                                     if (!reply) return;
                                     isSign = true;
                                     Draw();
                                   }});
}
