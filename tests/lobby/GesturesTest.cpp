// Gestures of people in the walkable lobby of a team.
#include "core/EventHandlerManager.h"
#include "data/TeamInfo.h"
#include "engine/base/json.h"
#include "lobby/InteractionLogic.h"
#include "lobby/walk/MatchRoomPlayer.h"
#include "tests/events/EventsFixture.h"

namespace {

// Places two players 4.8 apart and sends the text of a gesture for both. The event that names the
// dancers must wait until the first has walked up to the second, so the list is still empty right
// after the call and filled 1.2 seconds later.
class GesturesTest : public EventsTest {
 protected:
  static Ref<MatchRoomPlayer> Make(int role, Vec3 place) {
    TeamItemData member;
    member.Gid = role;
    const Ref<MatchRoomPlayer> made = MatchRoomPlayer::Make(member);
    made->Object().SetPosition(place);
    return made;
  }
};

TEST_F(GesturesTest, WhoDancesWithSomebodyWalksUpToHim) {
  std::vector<int> dancers;
  EventHandlerManager::OnInteraction.Add(
      scope, [&dancers](const Item&, const std::vector<int>& players) { dancers = players; });
  const Ref<MatchRoomPlayer> first = Make(501, {0, 0, 0}), second = Make(502, {0, 0, 4.8f});
  RunSeconds(0.5);
  // The gesture's number stands before the colon, the roles after it, here parted by a full-width
  // comma.
  InteractionLogic::DoInteraction(Json::Of({{"mg", "90005:501，502"}}));
  EXPECT_TRUE(first->IsAnimation() && second->IsAnimation());
  EXPECT_TRUE(dancers.empty());
  RunSeconds(1.2);
  EXPECT_EQ(dancers, (std::vector{501, 502}));
  EXPECT_LT(glm::distance(first->Position(), second->JHTargetObjTf->Position()), 0.1f);
}

}  // namespace
