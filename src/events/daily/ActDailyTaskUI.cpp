/*
 * Lists the day's tasks and shows two rows of chests, one for the day's liveness and one for the
 * week's. Single claims and those made all together go through the same Claim, told apart by kind.
 * A task change redraws the list only if its data names tasks, but the chests each time; a config
 * change redraws the list alone. Both redraws call OfferAll, so the button for claiming everything
 * keeps up with what is ready.
 */
#include "events/daily/ActDailyTaskUI.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Says.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

static const RegisterComponent<DayTaskMono> row;
static const RegisterComponent<ActDailyTaskUIMono> view;
static const Screens::Is screen("ActDailyTaskUI", [](int) { ActDailyTaskUI::Show(); });

namespace {

// Sent to the server as the kind of claim; the two for chests also pick their goals from
// RewardGoals.
enum Claims { DayBox = 10, WeekBox = 11, Task = 15 };

void Claim(int kind, int id, OnReply then = {}) { ServerAPI::RewardOP(kind, id, Says("领取成功", std::move(then))); }

int PlayersLevel() { return GameCache::GameUserInfo->roleInfo->level; }

}  // namespace

void ActDailyTaskUI::Show() { Open("actdailytask", {}, {.once = true}); }

void ActDailyTaskUI::OnStarted() {
  View->BackBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  GameDelegateMgr::RegDayTaskChange(*this, [this](const Json& vData) { DayTaskChangeCallBack(vData); });
  GameDelegateMgr::RegDayConfigChange(*this, [this] { ShowItem(); });
  View->mTasks->FlyIn();
  ShowItem();
  RefreshLiveness();
  OpenAnimation();
  // Read before the tween starts, so it is the place of rest: with a height of 300 the bar starts
  // at 440 and comes down to 300.
  const float height = View->RootFilled->LocalPosition().y;
  Tween::MoveLocalY(View->RootFilled, height, 0.5f).From(height + 140);
}

void ActDailyTaskUI::DayTaskChangeCallBack(const Json& vData) {
  if (vData.Has("task")) ShowItem();
  RefreshLiveness();
}

void ActDailyTaskUI::ShowItem() {
  std::vector<Goal> tasks = DayTasks();
  // Those that the player's level opens first.
  std::ranges::sort(tasks, {}, [](const Goal& goal) { return std::pair(GameCache::TaskBase[goal.id].Grade, goal.id); });
  SortTaskGrade(tasks);
  ShowGoals(*View->mTasks, tasks, [](const Goal& goal, OnReply then) { Claim(Task, goal.id, std::move(then)); });
  // Keeps the fill that the list has after ShowGoals, so that each row is filled by it first and
  // FillTask then writes over the parts that differ. Wrapping has to come after ShowGoals for
  // that.
  const auto fill = View->mTasks->fill;
  View->mTasks->fill = [=, this](int index, const Ref<SceneObject>& node) {
    fill(index, node);
    FillTask(*node->Get<DayTaskMono>(), tasks[static_cast<size_t>(index)]);
  };
  // Draws the rows again, now through the wrapped fill.
  View->mTasks->Refresh();
  OfferAll();
}

void ActDailyTaskUI::OfferAll() {
  // Looked up below the list's parent; a template without such a button offers nothing.
  const Ref<ClaimAll> all = View->mTasks->Object().Parent()->GetBelow<ClaimAll>();
  if (!all) return;
  std::vector<std::function<void()>> ready;
  const auto add = [&ready](const std::vector<Goal>& goals, int kind) {
    for (const Goal& goal : goals)
      if (goal.Is() == ClaimState::Ready) ready.push_back([kind, id = goal.id] { Claim(kind, id); });
  };
  add(OpenDayTasks(), Task);
  add(RewardGoals(DayBox), DayBox);
  add(RewardGoals(WeekBox), WeekBox);
  // Called even when the list is empty, so that the button also learns that nothing is left.
  all->Offer(std::move(ready));
}

void ActDailyTaskUI::FillTask(DayTaskMono& line, const Goal& goal) const {
  const TaskBase& task = GameCache::TaskBase[goal.id];
  // Red below the aim, green from it on, and cut at the aim: 7 of 5 reads 5/5 in green.
  line.mCurAndTargetText->Set(Format("<color={}>{}</color>/{}", goal.now < goal.aim ? "#FF0000" : "#00FF00FF",
                                     std::min(goal.now, goal.aim), goal.aim));
  line.mLive->Set(Format("+{}", task.activity));
  line.mExp->Set(Format("+{}", task.ExperienceAt(PlayersLevel())));
  if (auto icon = UIService::GetUISprite(ArtUrl(task.Icon))) line.mIcon->SetSprite(std::move(icon));
  // Runs after the common filling, so the lock has the last word: a task of level 10 is locked at
  // level 9 and left alone at 10.
  if (PlayersLevel() < task.Grade)
    line.mClaim->ShowLocked(Format("<size=22>{}</size>级可前往", task.Grade), [grade = std::to_string(task.Grade)] {
      Msg::ShowMsgColor(grade + "级开启此项任务", {{grade, 6}});
    });
}

void ActDailyTaskUI::RefreshLiveness() {
  constexpr int Most = 100;
  const std::vector<Goal> day = RewardGoals(DayBox), week = RewardGoals(WeekBox);
  const auto show = [](const std::vector<Ref<RewardBox>>& boxes, const std::vector<Goal>& goals, int kind) {
    // The boxes come from the template and the goals from the data, so their numbers may differ.
    // Boxes without a goal are hidden.
    for (size_t i = 0; i < boxes.size(); ++i) {
      boxes[i]->Object().SetActive(i < goals.size());
      if (i < goals.size())
        boxes[i]->Show(goals[i], [kind, id = goals[i].id](OnReply then) { Claim(kind, id, std::move(then)); });
    }
  };
  show(View->mDayBoxes, day, DayBox);
  show(View->mWeekBoxes, week, WeekBox);
  // The first chest's progress stands for the day's liveness and is cut at 100; the week's is
  // shown uncut.
  const int today = day.empty() ? 0 : std::min(Most, day[0].now);
  View->mToday->Set(std::to_string(today));
  View->mWeek->Set(std::to_string(week.empty() ? 0 : week[0].now));
  OfferAll();
  // The last chest's aim is the full bar, so 60 against an aim of 100 fills 0.6. Without chests it
  // stays empty.
  View->RootFilledLiveValue->SetFill(day.empty() ? 0 : static_cast<float>(today) / static_cast<float>(day.back().aim));
}
