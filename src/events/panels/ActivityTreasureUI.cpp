// Exchanges for parts of a picture, which is put together before its reward is taken.
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"
#include "events/panels/TreasurePuzzleUI.h"

namespace {

class ActivityTreasureUI : public TaskPanel {
 protected:
  void Draw() override {
    std::vector<Goal> goals = Tasks().All();
    SortGoals(goals);
    ShowGoals(*View.As<TaskPanelMono>()->mTaskContent, std::move(goals), [tasks = Tasks()](const Goal& goal) {
      TreasurePuzzleUI::Show(goal, [tasks, id = goal.id] { tasks.Claim(id); });
    });
  }
};
const RegisterComponent<ActivityTreasureUI> panel;

}  // namespace
