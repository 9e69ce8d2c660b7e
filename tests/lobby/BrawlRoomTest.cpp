// The owner of a brawl's room asks the servers by name.
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "tests/net/GuestTest.h"

namespace {

using BrawlRoomTest = GuestTest;

TEST_F(BrawlRoomTest, ItsModeAndItsRobots) {
  ASSERT_TRUE(Play());
  const RoomInfo& room = *GameCache::RoomInfo;
  ServerAPI::CreateGameRoom([](const Reply&) {});
  ASSERT_TRUE(RunUntil([&] { return room.grid > 0; }));
  const auto ask = [this](std::string_view name, const Json& params) {
    Ask([&](OnReply then) { FightLinkUtil::Send(name, params, std::move(then)); });
  };
  const FightStyle style = FightStyle::限时击败;
  ask("ModifyGameRoom", Json::Of({{"tp", 3}, {"model", static_cast<int>(style)}}));
  ASSERT_TRUE(RunUntil([&] { return room.MFightStyle() == style; }));
  ask("AddRobot", Json::Of({}));
  ASSERT_TRUE(RunUntil([&] { return room.RoomUserList.size() > 1; }));
  EXPECT_FALSE(room.RoomUserList.back()->Ready);
  ask("ChangeRobotState", Json::Of({}));
  EXPECT_TRUE(RunUntil([&] { return room.RoomUserList.back()->Ready; }));
}

}  // namespace
