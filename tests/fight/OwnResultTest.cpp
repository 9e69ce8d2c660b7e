/*
 * Reports finished fights through ServerAPI::FightOp and waits for the settlement that comes back.
 * The first report names a room that was begun and is lost 480 to 612; the second names room zero
 * and is won 1 to 0. Its answer must carry its own score and leave the experience unchanged.
 */
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "net/ServerAPI.h"
#include "tests/net/GuestTest.h"

namespace {

// Whoever tries his own map out hears how that ended, not how the fight before did.
class OwnResultTest : public GuestTest {
 protected:
  Json Report(int room, int left, int right) {
    Json told;
    // Declared after told, so it ends first: the callback tied to it writes to told by reference.
    Scope heard;
    GameDelegateMgr::SettlementCallBack.Add(heard, [&](const Json& result) { told = result; });
    ServerAPI::FightOp(1, room, std::to_string(left), std::to_string(right), Role::OwnId(), 0,
                       Format("{},0,35,0,1,1,1,1", Role::OwnId()));
    RunUntil([&] { return !told.IsNull(); });
    return told;
  }
};

TEST_F(OwnResultTest, OfAFightThatNoServerKnows) {
  constexpr int None = 0;
  ASSERT_TRUE(Play());
  EXPECT_EQ(Report(BeginFight(), 480, 612)["iswin"].Int(), 0);
  BeginFight();
  const Json result = Report(None, 1, 0);
  EXPECT_EQ(result["cnt1"].Int(), 1);
  EXPECT_EQ(result["iswin"].Int(), 1);
  const Role& role = *GameCache::GameUserInfo;
  EXPECT_EQ(role.lastRoleInfo.lastexp, role.roleInfo->exp) << "it brings nothing";
}

}  // namespace
