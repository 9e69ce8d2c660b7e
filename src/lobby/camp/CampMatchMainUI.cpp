/*
 * Shows how the two camps stand, how long the event or its rewards still last, and the ways to the
 * fight, shop, ranks and prizes. The camps are drawn from local state first, and the totals follow
 * when the server answers. The clock runs separately and touches only its own text. Before the
 * reward phase the result button shows the prizes; during it, it asks for the totals again to tell
 * who has won.
 */
#include "lobby/camp/CampMatchMainUI.h"

#include "core/MapAction.h"
#include "core/UtilTool.h"
#include "data/ActivityRows.h"
#include "engine/ui/widgets.h"
#include "lobby/camp/CampMatchPopUI.h"
#include "lobby/camp/CampRewardUI.h"
#include "net/ServerAPI.h"
#include "ui/RuleTishiUI.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

namespace {
const RegisterComponent<CampMatchMainUIMono> view;
const Screens::Is screen("CampMatchMainUI", [](int) { CampMatchMainUI::Show(); });
constexpr int Totals = 6;
}  // namespace

void CampMatchMainUI::Show() { Open("campmatchmainui", {}, {.once = true}); }

void CampMatchMainUI::OnStarted() {
  constexpr int Rules = 127;
  View->mBackBtn->BindClick([this] { Close(); });
  View->mRuleBtn->BindClick([] { RuleTishiUI::Show(Rules); });
  View->mFightShopBtn->BindClick([] { Screens::Open("CampShopUI"); });
  View->mGotoFightBtn->BindClick([] { MapAction::EnterMatchScene(); });
  View->mMyWinPoingBtn->BindClick([] { CampMatchPopUI::Show(CampMatchPopUIType::胜点奖励); });
  View->mRankBtn->BindClick([] { CampMatchPopUI::Show(CampMatchPopUIType::胜点排行); });
  View->mCampFinalRewardBtn->BindClick([this] { ShowResult(); });
  // Equal totals keep the bars at one half until the server's answer comes.
  ShowTotals({1, 1});
  ShowCamps();
  Every(*this, 0, 1, [this] { ShowTime(); });
}

void CampMatchMainUI::ShowCamps() {
  const CampState state = CampState::Now();
  if (state.left) View->mTitleIcon->SetSprite(UIService::GetUISprite(state.left->titleicon));
  size_t i = 0;
  for (const WeekendBattle* const row : {state.left, state.right}) {
    if (row) {
      View->mIcons[i]->SetSprite(UIService::GetUISprite(row->campicon));
      View->mNames[i]->Set(row->camp_name + "当前总胜点");
    }
    View->mSelfIcons[i]->SetShow(state.camp == static_cast<int>(i) + 1);
    // Counts on even when a row is missing, so that index 0 stays the left camp and 1 the right.
    ++i;
  }
  View->mMyWinPointText->Set(std::to_string(state.points));
  // Stays open until a full second after the end: half a second past it the difference is -0.5,
  // still more than -1. It is worked out when the camps are drawn, not by the clock.
  const bool isOpen = state.fightEnd - TimeAction::GetCurSysTime() > -std::chrono::seconds(1);
  View->mGotoFightBtn->SetShow(isOpen);
  View->mTimeOverBtn->SetShow(!isOpen);
  ServerAPI::CampMatchOP(Totals, 0, 0, 0, {*this, [this](const Reply& reply) {
                                             if (reply) ShowTotals(CampState::Totals(reply.json, 1));
                                           }});
}

// Totals of 300 and 100 fill the bars to 0.75 and 0.25; a sum of zero gives one half each instead
// of a division by zero. The winner's mark needs the reward phase and a real lead, so a draw marks
// nobody.
void CampMatchMainUI::ShowTotals(std::pair<double, double> totals) {
  const double sum = totals.first + totals.second;
  const bool over = CampState::Now().phase == CampState::Rewards;
  size_t i = 0;
  for (const auto& [own, other] : {std::pair(totals.first, totals.second), {totals.second, totals.first}}) {
    View->mBars[i]->SetFill(sum > 0 ? static_cast<float>(own / sum) : 0.5f);
    View->mPoints[i]->Set(std::to_string(static_cast<int>(own)));
    View->mWinIcons[i++]->SetShow(over && own > other);
  }
}

void CampMatchMainUI::ShowTime() {
  const CampState state = CampState::Now();
  // Reckoned from the end each time rather than counted down, so a late tick can't make it drift.
  // Parts of a second are dropped.
  const auto left = [](DateTime end) {
    return UtilTool::GetTimeString(
        std::chrono::duration_cast<std::chrono::seconds>(end - TimeAction::GetCurSysTime()).count());
  };
  // In other phases neither line applies and the text stays as it is.
  if (state.phase == CampState::Fighting) View->mEndTimeLast->Set("活动剩余时间：" + left(state.fightEnd));
  if (state.phase == CampState::Rewards) View->mEndTimeLast->Set("领奖剩余时间：" + left(state.end));
}

// Who is in no camp yet sees the right one's.
static const WeekendBattle* OwnRow() {
  const CampState state = CampState::Now();
  return state.camp == 1 ? state.left : state.right;
}

// Before the end it shows what there is to win.
void CampMatchMainUI::ShowResult() {
  const int phase = CampState::Now().phase;
  if (phase < CampState::Rewards) return CampMatchCampRewardUI::Show(OwnRow());
  // Once the reward phase is over, a click does nothing.
  if (phase > CampState::Rewards) return;
  ServerAPI::CampMatchOP(Totals, 0, 0, 0, {*this, [](const Reply& reply) {
                                             // Without this entry there are no totals to judge by,
                                             // so no result is shown. State and row are read when
                                             // the answer arrives, not at the click.
                                             if (reply && reply.json.Has("vp"))
                                               CampMatchGetRewardUI::Show(
                                                   CampState::Now().HasWon(CampState::Totals(reply.json)), OwnRow());
                                           }});
}
