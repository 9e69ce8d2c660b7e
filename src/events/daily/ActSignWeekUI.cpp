#include "events/daily/ActSignWeekUI.h"

#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Screens.h"

static const RegisterComponent<ActSignWeekUIMono> view;
static const Screens::Is screen("ActSignWeekUI", [](int) { ActSignWeekUI::Show(); });

void ActSignWeekUI::Show() { Open("actsignweek", {}, {.once = true}); }

void ActSignWeekUI::OnStarted() {
  constexpr int Ask = 12;
  View->BackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->StateBtn->BindClick([this] { Sign(); });
  Draw();
  ServerAPI::RewardOP(Ask, 0, {*this, [this](const Reply& reply) {
                                 if (!reply) return;
                                 week = reply["week"].Int(), day = reply["day"].Int();
                                 isSign = reply["isSign"].Int() == 1;
                                 Draw();
                               }});
  OpenAnimation();
}

void ActSignWeekUI::Draw() {
  const std::vector<Goal> days = SignWeek(week, day, isSign);
  for (size_t i = 0; i < View->ActSignWeekItem.size(); ++i) {
    if (i >= days.size()) continue;
    const bool today = days[i].Is() == ClaimState::Ready;
    const int item = days[i].rewards.empty() ? 0 : days[i].rewards[0].ItemId;
    View->ActSignWeekItem[i]->Fill(days[i], [=, this] { today ? Sign() : Screens::Open("ItemPropertyUI", item); });
  }
  View->StateBtn_Text->Set(isSign ? "已签到" : "签到");
}

void ActSignWeekUI::Sign() {
  constexpr int SignIn = 1;
  if (day == 0) return;
  if (isSign) return Msg::ShowMsgErr("今日已签到");
  ServerAPI::RewardOP(SignIn, 0, {*this, [this](const Reply& reply) {
                                    if (!reply) return;
                                    isSign = true;
                                    Draw();
                                  }});
}
