#include "events/TaskPanel.h"

#include "events/TaskBaseMono.h"

static const RegisterComponent<TaskPanelMono> view;

EventTasks TaskPanel::Tasks() const { return EventTasks(View->mMainActivityId, View->mActivityId); }

void TaskPanel::OnStarted() {
  View = Get<ActivitySubUIBaseMono>();
  Tasks().Follow(*this, [this] { Draw(); });
  Draw();
}

void TaskPanel::Draw() {
  const Ref<TaskPanelMono> list = View.As<TaskPanelMono>();
  if (!list) return;
  std::vector<Goal> goals = Tasks().All();
  SortGoals(goals);
  ShowGoals(*list->mTaskContent, std::move(goals), [tasks = Tasks()](const Goal& goal) { tasks.Claim(goal.id); });
}
