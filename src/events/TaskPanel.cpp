/*
 * Lists the tasks of the event whose two numbers PanelHost put into the view. CreateItems runs at
 * the start and again through Follow: it takes the goals afresh, has SortData order them and gives
 * them to ShowGoals, whose claims come back to ClickGetBtn. Subclasses can replace single steps.
 */
#include "events/TaskPanel.h"

#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "events/TaskBaseMono.h"

static const RegisterComponent<TaskPanelMono> view;

EventTasks TaskPanel::Tasks() const { return EventTasks(View->mMainActivityId, View->mActivityId); }

void TaskPanel::OnStarted() {
  View = Get<ActivitySubUIBaseMono>();
  Tasks().Follow(*this, [this] { CreateItems(); });
  CreateItems();
}

void TaskPanel::CreateItems() {
  const Ref<TaskPanelMono> list = View.As<TaskPanelMono>();
  if (!list) return;
  std::vector<Goal> goals = Tasks().All();
  SortData(goals);
  ShowGoals(*list->mTaskContent, std::move(goals),
            [this](const Goal& goal, OnReply then) { ClickGetBtn(goal, std::move(then)); });
}

void TaskPanel::SortData(std::vector<Goal>& goals) {
  SortTaskGrade(goals);
  for (Goal& goal : goals) goal.count = Format("{}/{}", goal.now, goal.aim);
}

void TaskPanel::ClickGetBtn(const Goal& goal, OnReply then) { Tasks().Claim(goal.id, std::move(then)); }

// The first sort decides alone only while `places` is empty. Later, known goals go by their old
// place and new ones follow in the order of that sort: with places 7, 3 the goals 3, 9, 7 stand as
// 7, 3, 9.
void StillTaskPanel::SortData(std::vector<Goal>& goals) {
  std::ranges::sort(goals, {}, [](const Goal& goal) {
    return std::tuple(goal.claimed, goal.now < goal.aim, GameCache::actConditions[goal.id].Num, -goal.now, goal.id);
  });
  // New ones come last.
  std::ranges::stable_sort(goals, {},
                           [this](const Goal& goal) { return std::ranges::find(places, goal.id) - places.begin(); });
  if (claimedGoDown) std::ranges::stable_partition(goals, [](const Goal& goal) { return !goal.claimed; });
  places.clear();
  for (Goal& goal : goals) {
    places.push_back(goal.id);
    goal.count = goal.now < goal.aim ? Format("<color=#FFEB7BFF>{}</color>/{}", goal.now, goal.aim)
                                     : Format("{}/{}", goal.aim, goal.aim);
  }
}
