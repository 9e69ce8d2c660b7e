/*
 * Shows two races, each with a tab for what is reached and one for the final rank. OnStarted reads
 * the event's times once and then opens the tabs. Choosing a race runs ShowRace, which draws at
 * once and, if the event is over, draws again when the server has told the final rank. Together
 * race, finalRank and the chosen tab decide which rewards Draw lists.
 */
#include "events/levels/UpGradeActivityUI.h"

#include "core/Debuger.h"
#include "data/EventTimes.h"
#include "data/FunctionOpenData.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/PrefsService.h"
#include "data/TextRows.h"
#include "engine/scene/tween.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<UpGradeActivityUIMono> view;
static const Screens::Is screen("UpGradeActivityUI", UpGradeActivityUI::Show);

void UpGradeActivityUI::Show(int type) {
  if (Instance) Instance->Close();  // it shows what it was opened for
  Open("upgradeactivity", [=](UpGradeActivityUI& window) { window.race = static_cast<Race>(type); }, {.once = true});
}

void UpGradeActivityUI::OnStarted() {
  View->Back->BindClick([this] { CloseByScale([this] { Close(); }); });
  View->Rank->BindClick([this] { Screens::Open("RaceRanking", race); });
  const auto event =
      std::ranges::find(GameCache::actTimes, static_cast<int>(ActivityTimeType::开服冲级冲阶赛), &ActivityTime::Type);
  // Without the event in the cache, isOver stays false and the time texts stay empty. They are
  // read before the tabs open because Draw uses them.
  if (event != GameCache::actTimes.end()) {
    isOver = !Runs(*event);
    ReadTimes(*event);
  }
  GameDelegateMgr::RegConfigChange(*this, [this] { Draw(false); });
  View->mTabs->Open([this](int) { Draw(true); });
  View->mRaces->Open(
      [this](int tab) {
        race = static_cast<Race>(tab + 1);
        ShowRace();
      },
      race - 1);
  const float place = View->mLeft->LocalPosition().x;
  // The sheet starts 340 to the left of its own place and slides back there.
  Tween::MoveLocalX(View->mLeft, place, 0.3f).From(place - 340);
  OpenByGrowing();
}

void UpGradeActivityUI::ReadTimes(const ActivityTime& event) {
  const std::optional<DateTime> end = TimeAction::Parse(event.EndTime), claims = RaceClaimEnd(event);
  if (!end || !claims) return;
  dates = Replace(EventDates(event), " ~ ", "-");
  claimDates = EventDate(*end) + "-" + EventDate(*claims);
  // Subtracting the start of the day leaves the time of day, so a claim end at 09:05:00 gives
  // hours 9, minutes 5 and seconds 0.
  const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(*claims) -
                                   std::chrono::floor<std::chrono::days>(*claims));
  RankRewardEnd =
      Format("{} {:D2}: {:D2}:{:D2}", Replace(EventDate(*claims), ".", "-"), static_cast<int>(time.hours().count()),
             static_cast<int>(time.minutes().count()), static_cast<int>(time.seconds().count()));
}

void UpGradeActivityUI::ShowRace() {
  constexpr int RuleOfLevels = 108, RuleOfSteps = 109, FinalRank = 16;
  View->mRule->Set(Ruleread::TextOf(race == Levels ? RuleOfLevels : RuleOfSteps));
  // A rank belongs to one race, so the previous one is dropped before the first drawing.
  finalRank = 0;
  Draw(true);
  if (isOver)
    ServerAPI::GetFinalRank(FinalRank, race, {*this, [this, asked = race](const Reply& reply) {
                                                // The player may have changed to the other race
                                                // while the answer was on its way; its rank must not
                                                // be used for this one.
                                                if (!reply || race != asked) return;
                                                finalRank = reply["rank"].Int();
                                                Debuger::Log("可领取排行：{}", finalRank);
                                                Draw(false);
                                              }});
}

void UpGradeActivityUI::Draw(bool IsAnim) {
  const bool forRank = View->mTabs->Chosen() == 1;
  View->mTimeName->Set(isOver || forRank ? "领奖时间:" : "活动时间:");
  View->mTime->Set(forRank ? claimDates : isOver ? RankRewardEnd : dates);
  // Levels use family 2 for what is reached and 3 for the final rank, Steps 4 and 5.
  const int family = (race == Levels ? 2 : 4) + forRank;
  std::vector<Goal> goals = RewardGoals(family, finalRank);
  std::ranges::stable_partition(goals, [](const Goal& goal) { return !goal.claimed; });
  // Back to the top for a new tab or race only; a redraw after a config change or the rank's
  // arrival leaves the scroll place alone.
  if (IsAnim) View->mRewards->setUpdateRectItem(0);
  ShowGoals(
      *View->mRewards, std::move(goals),
      [this, family](const Goal& goal, OnReply then) { Claim(family, goal.id, std::move(then)); }, IsAnim);
}

void UpGradeActivityUI::Claim(int family, int id, OnReply then) {
  const bool forRank = View->mTabs->Chosen() == 1;
  // Rank rewards are refused outside their time, and those of the steps race while that function
  // is closed. A refusal sends nothing and doesn't call then.
  if (forRank && !UITool::IsInChongjiChongjiesai()) return Msg::ShowMsgErr("当前不可领取！");
  if (race == Steps && !PrefsService::GetFuncOpen(OpenFuncType::战阶)) return Msg::ShowMsgErr("战阶赛功能未开启！");
  ServerAPI::RewardOP(family, id, std::move(then));
}
