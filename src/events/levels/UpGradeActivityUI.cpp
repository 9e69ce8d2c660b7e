#include "events/levels/UpGradeActivityUI.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "core/PrefsService.h"
#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "data/TextRows.h"
#include "net/ServerAPI.h"
#include "social/rank/RankingList.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<UpGradeActivityUIMono> view;
static const Screens::Is screen("UpGradeActivityUI", UpGradeActivityUI::Show);

void UpGradeActivityUI::OnStarted() {
  constexpr int InRace = 2;
  View->Back->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->Rank->BindClick([this] { RankingList::Show(race, InRace); });
  const auto event =
      std::ranges::find(GameCache::actTimes, static_cast<int>(ActivityTimeType::开服冲级冲阶赛), &ActivityTime::Type);
  if (event != GameCache::actTimes.end()) {
    isOver = !Runs(*event);
    dates = EventDates(*event), claimDates = RaceClaimDates(*event);
  }
  GameDelegateMgr::RegConfigChange(*this, [this] { Draw(false); });
  View->mTabs->Open([this](int) { Draw(true); }, isOver ? 1 : 0);
  View->mRaces->Open(
      [this](int tab) {
        race = static_cast<Race>(tab + 1);
        ShowRace();
      },
      race - 1);
  OpenAnimation();
}

void UpGradeActivityUI::ShowRace() {
  constexpr int RuleOfLevels = 108, RuleOfSteps = 109, FinalRank = 16;
  View->mRule->Set(Ruleread::TextOf(race == Levels ? RuleOfLevels : RuleOfSteps));
  finalRank = 0;
  Draw(true);
  if (isOver)
    ServerAPI::GetFinalRank(FinalRank, race, {*this, [this, asked = race](const Reply& reply) {
                                                if (!reply || race != asked) return;
                                                finalRank = reply["rank"].Int();
                                                Draw(false);
                                              }});
}

void UpGradeActivityUI::Draw(bool IsAnim) {
  const bool forRank = View->mTabs->Chosen() == 1;
  View->mTimeName->Set(isOver || forRank ? "领奖时间:" : "活动时间:");
  View->mTime->Set(isOver || forRank ? claimDates : dates);
  const int family = (race == Levels ? 2 : 4) + forRank;
  std::vector<Goal> goals = RewardGoals(family, finalRank);
  std::ranges::stable_partition(goals, [](const Goal& goal) { return !goal.claimed; });
  ShowGoals(
      *View->mRewards, std::move(goals),
      [this, family](const Goal& goal, OnReply then) { Claim(family, goal.id, std::move(then)); }, IsAnim);
}

void UpGradeActivityUI::Claim(int family, int id, OnReply then) {
  const bool forRank = View->mTabs->Chosen() == 1;
  if (forRank && !UITool::IsInChongjiChongjiesai()) return Msg::ShowMsgErr("当前不可领取！");
  if (race == Steps && !PrefsService::GetFuncOpen(OpenFuncType::战阶)) return Msg::ShowMsgErr("战阶赛功能未开启！");
  ServerAPI::RewardOP(family, id, std::move(then));
}
