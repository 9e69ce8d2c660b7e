/*
 * Fills both pages of the window up front, so a change of tabs needs no callback. ShowLevels lists
 * the rewards for rank steps and runs again when the config changes, while ShowSeason draws the
 * chest once, on opening. Claims go out from the list; a press on the chest claims nothing, it
 * shows a preview or says why there is none.
 */
#include "events/levels/BattleOrderUI.h"

#include "data/EventTimes.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "economy/GetItemUI.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

static const RegisterComponent<BattleOrderLevelContentItemMono> levelRow;
static const RegisterComponent<BattleOrderUIMono> view;
static const Screens::Is screen("BattleOrderUI", BattleOrderUI::Show);

void BattleOrderUI::Show(int type) {
  if (Instance) Instance->Close();  // it shows what it was opened for
  // Any type but Season opens the levels page. OnStarted turns the page 1 or 2 into tab 0 or 1.
  Open("battleorder", [=](BattleOrderUI& window) { window.first = type == Season ? Season : Levels; }, {.once = true});
}

void BattleOrderUI::OnStarted() {
  View->BackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  View->PlayerZhanJie->Set("当前战阶：" + UIService::GetStep(GameCache::GameUserInfo->roleInfo->step));
  GameDelegateMgr::RegConfigChange(*this, [this] { ShowLevels(false); });
  ShowLevels(true);
  ShowSeason();
  View->mTabs->Open({}, first - 1);
  OpenAnimation();
}

void BattleOrderUI::ShowLevels(bool IsAnim) {
  constexpr int StepRewards = 8;
  std::vector<Goal> goals = RewardGoals(StepRewards);
  // Claimed rewards sink to the end, and both halves rise by step: 3 (claimed), 5 and 7 come out
  // as 5, 7, 3.
  std::ranges::stable_sort(goals, {}, [](const Goal& goal) { return std::pair(goal.claimed, goal.aim); });
  ShowGoals(
      *View->mLevels, goals,
      [](const Goal& goal, OnReply then) { ServerAPI::RewardOP(StepRewards, goal.id, std::move(then)); }, IsAnim);
  // The filler installed by ShowGoals is kept and called first, then the badge is added. The new
  // one holds its own copy of goals, as it outlives this method, and the order must stay the one
  // given to ShowGoals, because index serves both.
  const auto fill = View->mLevels->fill;
  View->mLevels->fill = [=](int index, const Ref<SceneObject>& row) {
    fill(index, row);
    const int step = goals[static_cast<size_t>(index)].aim;
    row->Get<BattleOrderLevelContentItemMono>()->mStepIcon->SetSprite(
        UIService::GetUISprite(UIService::GetStepSpriteName(step)));
  };
  View->mLevels->Refresh();
}

// The chest that the present step earns.
void BattleOrderUI::ShowSeason() {
  constexpr int Chests = 9;
  const int step = GameCache::GameUserInfo->roleInfo->step;
  const ActivityTime* const season = RunningEvent(ActivityTimeType::战阶赛);
  const RewardTable::Rows* const rows = GameCache::Reward.Find(Chests);
  const Reward* chest = nullptr;
  // A step of 0 gets the chest of step 1, and the first matching row wins.
  if (rows)
    for (const Reward& row : *rows)
      if (!chest && ToInt(row.Condition) == std::max(1, step)) chest = &row;
  View->mPlayerStep->Set(UIService::GetStep(step));
  if (chest) View->mSeasonReward->Get<Image>()->SetSprite(ToInt(chest->Condition) - 1);
  View->mPlayerReward->Set(chest && season ? Format("{}{}阶宝箱", season->Name, UIService::GetStep(std::max(1, step)))
                                           : "当前战阶 " + UIService::GetStep(step));
  View->mRewardTishi->Set(!chest ? "没有对应奖励" : season ? "赛季结束后才可开启宝箱" : "当前赛季已全部结束");
  View->mSeasonReward->BindClick([this, chest, running = season != nullptr] {
    // Set before the checks, so a press counts even when there is nothing to preview.
    guiderClick = true;
    if (!chest) return Msg::ShowMsgErr("没有对应奖励！");
    if (!running) return Msg::ShowMsgErr("当前赛季已全部结束！");
    const SexRewards both = ReadRewards({"Rewardinfo", chest->Rewardinfo}, {.lenient = true});
    GetItemUI::Preview(Role::Sex() == 1 ? both.man : both.woman);
  });
}
