// The owner of a brawl's room, or of a guild's squad, asks the servers by name.
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "tests/net/GuestTest.h"

namespace {

using BrawlRoomTest = GuestTest;

// Drives a real room through requests by name and waits until the client's own RoomInfo shows each
// change, so both the request and the news that follows it are tested. The first test changes
// mode, name, password and robots of a brawl's room, the second lets a squad search and stop. Both
// keep one reference to RoomInfo, which works only while news are written into the same object.
TEST_F(BrawlRoomTest, ItsModeItsNameAndItsRobots) {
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
  ask("ModifyGameRoom", Json::Of({{"tp", 1}, {"name", "墨海"}}));
  // The password goes by command instead of by name; once it shows, the name asked for before it
  // must be there too.
  Ask([](OnReply then) { ServerAPI::RoomCmdOpr(CmdRoom::ChangeRoomInfo, Json::Of({{"pw", "12"}}), std::move(then)); });
  EXPECT_TRUE(RunUntil([&] { return room.isPasswordRoom; }));
  EXPECT_EQ(room.name, "墨海");
  ask("AddRobot", Json::Of({}));
  ASSERT_TRUE(RunUntil([&] { return room.RoomUserList.size() > 1; }));
  // A robot comes unready, so the next request has something to change. The request names no
  // robot; here there is just one.
  EXPECT_FALSE(room.RoomUserList.back()->Ready);
  ask("ChangeRobotState", Json::Of({}));
  EXPECT_TRUE(RunUntil([&] { return room.RoomUserList.back()->Ready; }));
  ask("AddRobot", Json::Of({}));
  ASSERT_TRUE(RunUntil([&] { return room.RoomUserList.size() > 2; }));
  ask("SetRobotState", Json::Of({{"tp", 1}}));
  EXPECT_TRUE(RunUntil([&] { return room.RoomUserList.back()->Ready; }));
}

TEST_F(BrawlRoomTest, ASquadLooksForOpponentsAndStops) {
  constexpr int Squads = 5, Looks = 10, Stops = 0;
  ASSERT_TRUE(Play());
  const RoomInfo& room = *GameCache::RoomInfo;
  ServerAPI::RoomCmdOpr(CmdRoom::CreateGameRoom, Json::Of({{"rt", Squads}}), [](const Reply&) {});
  ASSERT_TRUE(RunUntil([&] { return room.grid > 0; }));
  // Each request by name carries the squad's room type. No reply is looked at, so only the room's
  // state proves that it worked.
  const auto ask = [](std::string_view name, Json params) { FightLinkUtil::Send(name, params.Set("rt", Squads), {}); };
  ask("ModifyGameRoom", Json::Of({{"tp", 3}, {"model", static_cast<int>(FightStyle::道具战)}}));
  EXPECT_TRUE(RunUntil([&] { return room.MFightStyle() == FightStyle::道具战; }));
  ask("ReadyBeginGame", Json::Of({{"tp", Looks}}));
  EXPECT_TRUE(RunUntil([&] { return room.state == RoomStatus::匹配; }));
  ask("ReadyBeginGame", Json::Of({{"tp", Stops}}));
  // Any state but searching will do; the test doesn't fix which one follows.
  EXPECT_TRUE(RunUntil([&] { return room.state != RoomStatus::匹配; }));
}

}  // namespace
