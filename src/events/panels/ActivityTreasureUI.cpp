// Exchanges for parts of a picture, which is put together before its reward is taken.
#include "events/TaskPanel.h"
#include "events/panels/TreasurePuzzleUI.h"

namespace {

class ActivityTreasureUI : public StillTaskPanel {
 protected:
  void ClickGetBtn(const Goal& goal, OnReply) override {
    TreasurePuzzleUI::Show(goal, [tasks = Tasks(), id = goal.id](OnReply then) { tasks.Claim(id, std::move(then)); });
  }
};
const RegisterComponent<ActivityTreasureUI> panel;

}  // namespace
