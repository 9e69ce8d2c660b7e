// A gift for each level that is reached: a panel of the welfare window.
#include "events/TaskBaseMono.h"
#include "events/TaskPanel.h"

#include "data/GameDelegateMgr.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"

namespace {

// Builds the whole list anew from LevelGifts() whenever role info or the config changes; no row is
// patched in place.
class ActGradeUI : public TaskPanel {
 public:
  void OnStarted() override {
    TaskPanel::OnStarted();
    GameDelegateMgr::RegRoleInfoChange(*this, [this] { CreateItems(); });
    GameDelegateMgr::RegConfigChange(*this, [this] { CreateItems(); });
  }

 protected:
  void CreateItems() override {
    std::vector<Goal> gifts = LevelGifts();
    // Unclaimed gifts come first, and the stable partition keeps the order of LevelGifts() within
    // both halves.
    std::ranges::stable_partition(gifts, [](const Goal& gift) { return !gift.claimed; });
    constexpr bool Rise = true;  // also after each claim
    ShowGoals(
        *View.As<TaskPanelMono>()->mTaskContent, std::move(gifts),
        [](const Goal& goal, OnReply then) {
          constexpr int LevelGift = 4, OfLevels = 1;
          // The id alone tells the server which gift is meant; the reply goes to the callback that
          // ShowGoals handed in.
          FightLinkUtil::Send("GetReward", Json::Of({{"tp", LevelGift}, {"type", OfLevels}, {"id", goal.id}}),
                              std::move(then));
        },
        Rise);
  }
};
const RegisterComponent<ActGradeUI> registered;

}  // namespace
