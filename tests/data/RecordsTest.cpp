/*
 * Feeds server messages, written as JSON text, to the records of room, team, role, guild and
 * battle royale, and checks what they hold afterwards. Most messages are partial: they are merged
 * into what earlier ones left, so the steps within a test depend on their order. Where a message
 * is malformed, the tests expect the readable rest to count, and several also expect a single
 * entry in the log. Listeners collect the notices that the team and the battle royale send out
 * while they take in a message.
 */
#include <gmock/gmock.h>

#include "data/ActivityRows.h"
#include "data/DTSRoomInfo.h"
#include "data/DtsRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "data/TeamInfo.h"
#include "tests/Fixture.h"

namespace {

using testing::ElementsAre;

Json Message(const char* text) { return Json::Parse(text).value(); }

// The player is role 1001.
class RecordsTest : public ClientTest {
 protected:
  // The role must be there before the first message: seats, removals and gear that name gid 1001
  // are handled as the player's own.
  void SetUp() override {
    ClientTest::SetUp();
    GameCache::GameUserInfo = Own<Role>::Make();
    GameCache::GameUserInfo->roleId = 1001;
  }
  static RoomInfo& Room() { return *GameCache::RoomInfo; }
  static TeamInfo& Team() { return *GameCache::TeamInfos; }
  static std::vector<int> Members() {
    std::vector<int> ids;
    for (const TeamItemData& member : Team().UserList) ids.push_back(member.Gid);
    return ids;
  }
};

// A room with the player and one robot, which is known by its negative gid. The info is split at
// semicolons: the name comes first, and the sixth part is the step, here 4. Equipment comes as
// pairs of kind and item, so "101,7" is item 7 as the weapon. The last of the colours, 3, picks
// the pair of inks that the seats use.
constexpr const char* FullRoom =
    R"({"tp":2,"grid":12,"roomNum":12,"roomType":1,"roomName":"墨的房间","isPw":"","state":0,
  "model":1,"map":201,"ownerId":1001,"colors":"1,0,3","users":[
  {"gid":1001,"loc":1,"info":"墨;2;1;0;9;4","equipIds":"101,7;102,61;106,90","ready":1,"title":"0"},
  {"gid":-999997,"loc":2,"info":"小章;1;2;3;1;0","equipIds":"101,8","ready":0,"title":"5"}]})";

TEST_F(RecordsTest, ARoomFollowsItsMessages) {
  // The weapon names skills 70 and 71, but only 70 is in the skill table. An id without a row must
  // come out as 0 and not be passed on.
  GameCache::Items.Add({.ID = 7, .SkillID2 = 70, .SkillID3 = 71});
  GameCache::BaseSkills.Add({.ID = 70});
  // Item 90 belongs to set 3, whose clothes are 400. They replace item 61, which the player wears
  // as kind 102.
  GameCache::Items.Add({.ID = 90, .Emboitement = 3});
  GameCache::Emboitements.Add({.ID = 3, .Clothes = 400});
  Room().UpdateInfo(Message(FullRoom));
  const RoomInfo::Seat self = Room().GetSelfInfo();
  ASSERT_TRUE(self);
  EXPECT_EQ(self->name, "墨");
  EXPECT_EQ(self->step, 4);
  EXPECT_TRUE(self->isOwner);
  EXPECT_EQ(self->UserEquips.ClothID, 400) << "the suit covers the clothes";
  EXPECT_EQ(self->trueActiveSkillId, 70);
  EXPECT_EQ(self->trueGrandeSkillId, 0) << "no such skill";
  EXPECT_EQ(self->selfColor, TeamColours::GetColor(3, 1).ToColor());
  // The seat found here stays in use after later messages and shows their changes, as the check of
  // its ink after the move relies on.
  const RoomInfo::Seat robot = Room().GetRoomUserByLoc(2, RoomInfo::InLobby);
  EXPECT_TRUE(robot->isRobot && robot->IsRobotController);
  EXPECT_FALSE(robot->IsLeftGroup);
  // The answer is the reason why the fight can't start yet. Here it is the robot, which came with
  // "ready":0.
  EXPECT_EQ(Room().IsCanStart(), "有人没有准备，不能开始游戏");

  Room().UpdateInfo(Message(R"({"tp":16,"gid":-999997,"ready":1})"));
  EXPECT_EQ(Room().IsCanStart(), "");
  // Places 1 and 3 are on the same side, so the move from 2 to 3 makes it two against none. The
  // ink is worked out anew with the place.
  Room().UpdateInfo(Message(R"({"tp":13,"gid":-999997,"loc":3})"));
  EXPECT_EQ(Room().IsCanStart(), "两边人数不对等");
  EXPECT_EQ(robot->selfColor, TeamColours::GetColor(3, 1).ToColor()) << "the other side's ink";
  EXPECT_EQ(Room().mapId, 201) << "missing keys keep what is there";

  Room().UpdateInfo(Message(R"({"model":"nonsense","map":202})"));
  EXPECT_EQ(Room().MFightStyle(), FightStyle::占地) << "a bad value is skipped ...";
  EXPECT_EQ(Room().mapId, 202) << "... and the rest counts";
  EXPECT_EQ(TakeLog().size(), 1u);

  // An address needs four parts divided by colons, of which the first two, host and port, are
  // kept. The next message has only three, and the good address stays.
  Room().UpdateInfo(Message(R"({"serverIpPort":"10.0.0.1:9933:fight:1"})"));
  Room().UpdateInfo(Message(R"({"serverIpPort":"10.0.0.2:9933:1"})"));
  EXPECT_EQ(Room().fightServer, "10.0.0.1:9933") << "three parts are no address";

  // The same kind of message has two effects: another's gid takes one user off the list, the
  // player's own gid resets the whole room.
  Room().UpdateInfo(Message(R"({"tp":5,"gid":-999997})"));
  EXPECT_EQ(Room().RoomUserList.size(), 1u);
  Room().UpdateInfo(Message(R"({"tp":5,"gid":1001})"));
  EXPECT_EQ(Room().grid, 0);
}

TEST_F(RecordsTest, AFightNeedsItsServerUnlessOnlyRobotsAreThere) {
  Room().UpdateInfo(Message(FullRoom));
  EXPECT_TRUE(Room().IsNotConnectToFightServer()) << "there is none";
  // Even with an address the answer stays true, because the player's only company is a robot. A
  // style that robots can't play, or a second person such as 1002 below, makes the server
  // necessary.
  Room().serverIpPort = "127.0.0.1:9933:1:1";
  EXPECT_TRUE(Room().IsNotConnectToFightServer());
  Room().SetMFightStyle(FightStyle::限时击败);
  EXPECT_FALSE(Room().IsNotConnectToFightServer()) << "robots know no brawls";
  Room().SetMFightStyle(FightStyle::占地);
  Room().UpdateInfo(Message(R"({"tp":3,"users":[{"gid":1002,"loc":3}]})"));
  EXPECT_FALSE(Room().IsNotConnectToFightServer());
}

TEST_F(RecordsTest, ARoomKnowsItsItemPoints) {
  // Points are divided by semicolons and their parts by commas, both also in full width. The first
  // part is the key, the fourth the place, and the last holds the items, "6#2" being two of item
  // 6. Point 9 has an x for its place and is dropped, and so the highest id is 4. Point 3 comes
  // twice and ends at place 9.
  Room().SetDtsMapItemStr("3,2402,1,7,0,20019:100004#5；9,2402,1,x,0,5;4,2402，1,8,30,6#2;3,2402,1,9,0,8");
  Room().SetDtsMapItemStr("");
  ASSERT_EQ(Room().DtsMapItems.size(), 2u);
  EXPECT_EQ(Room().DtsMapItems[3].mapPosId, 9) << "the later one counts";
  EXPECT_EQ(Room().DtsMapItems[4].BoxCItemList[0].Qty, 2);
  EXPECT_EQ(Room().MaxItemID, 4) << "the malformed point doesn't count";
  EXPECT_EQ(TakeLog().size(), 1u);
  // A full-width colon divides items as well, so "100004#5" is the second entry with a quantity of
  // 5.
  EXPECT_EQ(MapItemData::Parse("3,2402,1,7,0,20019：100004#5").BoxCItemList[1].Qty, 5);
}

TEST_F(RecordsTest, AFullRoomGivesTheUnreadyNineteenSeconds) {
  Room().UpdateInfo(Message(R"({"model":3})"));
  std::string users;
  // The doubled braces are Format's way to write single ones. Odd users are ready and even ones
  // aren't, so user 2 gets a deadline while user 1 keeps 0.
  for (int i = 1; i <= 6; ++i) users += Format(R"({}{{"gid":{},"loc":{},"ready":{}}})", i == 1 ? "" : ",", i, i, i % 2);
  Room().UpdateInfo(Message(Format(R"({{"users":[{}]}})", users).c_str()));
  EXPECT_EQ(Room().PersonLimit, 6);
  // The clock is read again here, hence a comparison with a small tolerance instead of an exact
  // one.
  EXPECT_NEAR(Room().GetRoomUser(2, RoomInfo::InLobby)->readyFinalTime, Time::Now() + 19, 1e-6);
  EXPECT_EQ(Room().GetRoomUser(1, RoomInfo::InLobby)->readyFinalTime, 0);
}

TEST_F(RecordsTest, ATeamFollowsItsMessages) {
  std::vector<std::string> notices;
  GameDelegateMgr::RegTeamChatChange(scope, [&](const std::string& notice) { notices.push_back(notice); });
  Team().RefresData(Message(R"({"tp":1,"ttp":2,"tid":5,"toid":1001,"tm":11,"users":[
      {"gid":1001,"loc":1,"ready":1,"info":"墨;2;1;0;1;0","equipIds":"101,7"},{"gid":7,"info":"乙;1"}]})"));
  EXPECT_THAT(notices, ElementsAre("墨加入战场", "乙加入战场"));
  EXPECT_TRUE(Team().IsRoomOwner());
  notices.clear();
  // The list of users may also come as JSON text inside a string. Member 1001 is found by gid and
  // only the equipment is replaced: the place from the first message stays, and the notice tells
  // of a change and not of somebody joining.
  Team().RefresData(Message(R"({"users":"[{\"gid\":1001,\"equipIds\":\"101,8\"}]"})"));
  EXPECT_THAT(notices, ElementsAre("墨更换了装备"));
  EXPECT_EQ(Team().UserList[0].Loc, 1);
  Team().RefresData(Message(R"({"tp":3,"users":[{"gid":7}]})"));
  EXPECT_THAT(Members(), ElementsAre(1001));
  // Gid 9 was never in the team and does no harm. Gid 1001 is the player, whose removal ends the
  // team, so its id goes back to 0.
  Team().RefresData(Message(R"({"tp":3,"users":[{"gid":1001},{"gid":9}]})"));
  EXPECT_EQ(Team().Tid, 0);
  Team().RefresData(Message(R"({"tp":15,"tid":6,"users":[{"gid":3}]})"));
  EXPECT_THAT(Members(), ElementsAre(3)) << "cleans first, then lists who is there";
}

// The listener replaces the team in the middle of a refresh, which would leave any reference to a
// member dangling. The name has 11 characters, 33 bytes in UTF-8, too long for the buffer inside a
// string object in the common standard libraries, so it lies on the heap and a stale use is more
// likely to show.
TEST_F(RecordsTest, ATeamMayEndWhileItTellsOfAChange) {
  Team().RefresData(Message(R"({"tid":5,"users":[{"gid":7,"info":"一个名字很长很长的队员;1","equipIds":"101,7"}]})"));
  std::vector<std::string> notices;
  GameDelegateMgr::RegTeamChatChange(scope, [&](const std::string& notice) {
    notices.push_back(notice);
    Team() = TeamInfo();
  });
  Team().RefresData(Message(R"({"tp":2,"users":[{"gid":7,"equipIds":"101,8"}]})"));
  // After the first notice the team is empty, so member 7 counts as new and a second notice
  // follows. It still has the full name, which this message doesn't carry: the refresh has to hold
  // its own copy of the member.
  EXPECT_THAT(notices, ElementsAre("一个名字很长很长的队员更换了装备", "一个名字很长很长的队员加入战场"));
}

TEST_F(RecordsTest, TheFirstRiseOfAnEmptyMonthCardIsKnown) {
  RoleSocial social = RoleSocial::FromJson(Message(R"({"monthCard":""})"));
  // The card held so far moves to LastMonthCard, so that a rise can be seen by comparing the two
  // levels.
  social.SetMonthCard("1,1,0");
  ASSERT_TRUE(social.LastMonthCard);
  EXPECT_LT(social.LastMonthCard->vipLevel, social.CurMonthCard->vipLevel);
}

TEST_F(RecordsTest, AnUnreadableListOfEventsKeepsTheOldOne) {
  DataChaneg::DoDataChaneg(Message(R"({"activityTimeList":[{"id":1,"type":24}]})"));
  // The text inside the string breaks off and can't be parsed. That is logged and event 1 stays,
  // and with it the battle royale that an event of type 24 opens. A list that is readable but has
  // no entries, as further down, does clear both.
  DataChaneg::DoDataChaneg(Message(R"({"activityTimeList":"[{\"id\":2,"})"));
  EXPECT_TRUE(GameCache::actTimes.Contains(1));
  EXPECT_TRUE(GameCache::isOpenDts);
  EXPECT_EQ(TakeLog().size(), 1u);
  DataChaneg::DoDataChaneg(Message(R"({"activityTimeList":[]})"));
  EXPECT_TRUE(GameCache::actTimes.empty());
  EXPECT_FALSE(GameCache::isOpenDts);
}

TEST_F(RecordsTest, TheLoginReplyMakesAWholeRole) {
  // The info is again JSON inside a string, and its level is a text that must become the number
  // 12. A config that is no object is replaced by one, so that later reads can rely on it. Of the
  // three activities the odd text is passed over, and the two with id 15 end in one entry.
  const Own<Role> role = Role::FromLogin(Message(R"({"uid":1,"roleId":1001,"createtime":1700000000,
      "info":"{\"name\":\"墨\",\"level\":\"12\",\"Equipids\":\"101,7;102,61\",\"UPEXP\":100,\"sex\":[]}",
      "social":{"copper":1000,"monthCard":"1,3,20","rs":"{\"rs3\":5}"},
      "config":"no object","achive":{"completeAchieve":"3,1"},
      "activityList":[{"activityid":15,"candraw":"a"},{"activityid":15,"candraw":""},"odd"]})"));
  EXPECT_EQ(role->roleInfo->name, "墨");
  EXPECT_EQ(role->roleInfo->level, 12);
  EXPECT_EQ(role->roleInfo->upExp, 100) << "keys count whatever their case";
  EXPECT_EQ(role->roleInfo->WeaponId, 7);
  EXPECT_TRUE(role->roleSocial->CurMonthCard->isVip);
  EXPECT_FALSE(role->roleSocial->LastMonthCard);
  EXPECT_EQ(role->roleSocial->Amount(3), 5);
  EXPECT_TRUE(role->roleConfig.IsObject());
  EXPECT_EQ(role->lastRoleInfo.lastCompleteAchieve, "3,1");
  ASSERT_EQ(role->CommonActivityDataList.size(), 1u);
  EXPECT_EQ(role->CommonActivityDataList[15].canDraw, "") << "an empty text clears event 15";
  EXPECT_EQ(TakeLog().size(), 1u) << "the sex that is a list";
}

TEST_F(RecordsTest, GuildMembersAreMergedById) {
  Guild guild;
  guild.RefreshData(Message(R"({"id":5,"name":"墨队","member":[{"id":7,"name":"甲","job":1},{"id":8,"name":"乙"}]})"));
  // A member's entry changes only what it names: 7 goes online and keeps the name, 8 is deleted,
  // and 9 is unknown and gets added. That leaves 7 and 9, in this order.
  guild.RefreshData(
      Message(R"({"applytip":3,"member":"[{\"id\":7,\"online\":1},{\"id\":8,\"delete\":1},{\"id\":9}]"})"));
  ASSERT_EQ(guild.GuildMemberList.size(), 2u);
  EXPECT_EQ(guild.GuildMemberList[0].Name, "甲");
  EXPECT_EQ(guild.GuildMemberList[0].Online, 1);
  EXPECT_EQ(guild.GuildMemberList[1].ID, 9);
  EXPECT_EQ(guild.Name, "墨队");
}

TEST_F(RecordsTest, BattleRoyaleReportsItemsAndGear) {
  std::vector<int> points;
  // Id and number of items go into one list, so 4 and 2 mean that point 4 was reported once, with
  // two items. The "bad" entry isn't counted.
  GameDelegateMgr::RegDTSFightItemChange(scope, [&](const DTSMapItemData& point) {
    points.push_back(point.ID);
    points.push_back(static_cast<int>(point.ItemIdList.size()));
  });
  // In dtsEquip a double # divides the groups, a single # follows the group's type, and semicolons
  // divide the pieces. Ids run on across groups: 7 and 8 are the first two pieces, and 61 becomes
  // the third, with type 2.
  GameCache::DTSRoomInfos->RefreshData(Message(R"({"tp":12,"gid":1001,"dtsEquip":"1#7,1,100;8,0,50##2#61,1,100",
      "addnumber":4,"loc":"1.5,2","dnii":"61,1,0;62,2,0;bad"})"));
  EXPECT_THAT(points, ElementsAre(4, 2));
  const auto& gear = GameCache::GameUserInfo->DTSCharacterEquipList;
  ASSERT_EQ(gear.size(), 3u);
  EXPECT_EQ(gear[2].ID, 3);
  EXPECT_EQ(gear[2].Type, 2);
}

}  // namespace
