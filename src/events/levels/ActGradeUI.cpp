// A gift for each level that is reached: a panel of the welfare window.
#include "events/ReadyGifts.h"
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"

#include "core/GameDelegateMgr.h"

namespace {

class ActGradeUI : public TaskPanel {
 public:
  void OnStarted() override {
    TaskPanel::OnStarted();
    GameDelegateMgr::RegRoleInfoChange(*this, [this] { Draw(); });
    GameDelegateMgr::RegConfigChange(*this, [this] { Draw(); });
  }

 protected:
  void Draw() override {
    std::vector<Goal> gifts = LevelGifts();
    std::ranges::stable_partition(gifts, [](const Goal& gift) { return !gift.claimed; });
    ShowGoals(*View.As<TaskPanelMono>()->mTaskContent, std::move(gifts),
              [](const Goal& goal) { TakeLevelGift(goal.id); });
  }
};
const RegisterComponent<ActGradeUI> registered;

}  // namespace
