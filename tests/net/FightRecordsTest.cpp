// What clients of a fight and its server tell each other: each side reads what the other one writes.
#include <gtest/gtest.h>

#include "data/CombatRows.h"
#include "data/FightRules.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "data/ZhuchengUserInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/random.h"
#include "engine/net/bytes.h"
#include "fight/ChickUpProtocol.h"
#include "fight/link/ChickDownProtocol.h"
#include "fight/link/FightProtocol.h"
#include "fight/link/FighterMessages.h"
#include "fight/link/InFightMessages.h"
#include "fight/link/MightDownProtocol.h"
#include "fight/link/MightUpProtocol.h"
#include "fight/link/ModeMessages.h"
#include "fight/link/MonsterMessageManager.h"
#include "fight/link/PlayerOper.h"
#include "fight/link/Queues.h"
#include "fight/link/ServerEventListener.h"
#include "fight/link/SharedInk.h"
#include "fight/skills/SkillMessage.h"
#include "host/Room.h"
#include "host/RoyaleFight.h"
#include "host/ServedFight.h"
#include "host/Subject.h"
#include "modes/royale/DtsItems.h"
#include "tests/Fixture.h"

namespace {

using host::ServedFight;

// Checks a fight's records and messages in both directions: byte for byte against known packets,
// and by letting ServedFight or RoyaleFight take them and reading the picture they give back. A
// role is set online, tells records with a rising clock through Take, and Step moves time on by
// one tick. A robot, known by its negative ID, is run by one client, and what others tell of it is
// ignored. Seats count from 1 in seat lists and hits, but from 0 in the arrays of records and
// pictures; Score takes a side, 1 for seat 1 and 0 for seat 2.
constexpr int Anna = 1001, Berta = 1002, Robot = -5;

UpProtocolItem Running() {
  return {.Pos = Vec3(12.34f, -0.5f, -7),
          .FlyToPos = Vec3(1, 2, 3),
          .ObjAngle = UpProtocolItem::AngleOf(270),
          .PersonAngle = 90,
          .MoveAngle = 46,
          .PState = UpProtocolItem::StateOf(SkillState::大跳跃, SkyType::滞空),
          .isEnemyInk = true,
          .isFish = true,
          .SMsgIdx = 254};
}

MightUpProtocol Record(int16_t clock) {
  MightUpProtocol record;
  record.UpClientClock = clock;
  return record;
}

// attacker and victim are seats, not roles. The victim is set through setToUserLoc because
// toUserLocs holds a bit for each seat.
MightUpProtocol Hitting(int16_t clock, int attacker, int victim) {
  MightUpProtocol record = Record(clock);
  record.hitDatas.push_back({.fromUserLoc = static_cast<uint8_t>(attacker), .SkillID = 1001});
  record.hitDatas[0].setToUserLoc(victim);
  return record;
}

class ServedFightTest : public testing::Test {
 protected:
  ServedFight fight{12, 1, Anna, {{Anna, 1}, {Berta, 2}, {Robot, 3}}};
  int16_t clock = 0;
  void SetUp() override {
    fight.SetOnline(Anna, true);
    fight.SetOnline(Berta, true);
  }
  void Tell(int role, const MightUpProtocol& record, const ClientNews& more = {.t = 1500}) {
    // The record goes through bytes, so the fight takes only what survives the wire.
    MightUpProtocol read;
    ASSERT_TRUE(read.FromBytes(record.ToRightAlignByteArray()));
    fight.Take(role, read, more);
  }
  // Roles have clocks of their own in the fight, so a test may send the same number for Anna and
  // for Berta.
  MightUpProtocol Next() { return Record(++clock); }
  MightDownProtocol Picture() {
    MightDownProtocol picture;
    EXPECT_TRUE(picture.FromBytes(*fight.Picture(), FightStyle::占地));
    return picture;
  }
};

// Members go over the wire by their names; those that are optional only when they are told.
TEST(FightProtocolTest, MessagesArriveWhole) {
  const JoinServer join{.grid = 12, .gid = Anna, .reconnect = true, .since = 700};
  Bytes bytes;
  GameObject::Of(join)->WriteTo(bytes);
  const GameObject::Ptr read = GameObject::ReadFrom(bytes);
  ASSERT_TRUE(read);
  EXPECT_FALSE(read->Has("isGuild"));
  const auto told = read->As<JoinServer>();
  EXPECT_EQ(std::tie(told.grid, told.gid, told.reconnect, told.since, told.isGuild),
            std::tie(join.grid, join.gid, join.reconnect, join.since, join.isGuild));
  GameObject odd;
  // Values of another type are not converted: the text "12" leaves grid at 0 and the float leaves
  // since empty.
  odd.Put("grid", std::string("12")).Put("since", 1.5f);
  EXPECT_EQ(odd.As<JoinServer>().grid, 0) << "of another type";
  EXPECT_FALSE(odd.As<JoinServer>().since);
}

TEST(FightProtocolTest, FlagsStandBeforeBytes) {
  QueueIn queue(QueueIn::Of::Client);
  for (const bool flag : {true, false, true}) queue(flag);
  queue(static_cast<int16_t>(0x1234));
  // The first byte counts the bytes of flags. Flags fill theirs from the highest bit, so true,
  // false, true is 101 and five zeros, 0xA0; the number follows with its high byte first.
  EXPECT_EQ(queue.ToJavaReverseBitBytes(), (Bytes{1, 0xA0, 0x12, 0x34}));
}

// Byte for byte: other servers read it, too.
TEST(FightProtocolTest, ARecordAsItIsOnTheWire) {
  MightUpProtocol record = Record(300);
  record.PlayerAndRobotsAtLoc[2] = {.Pos = Vec3(1.234f, -0.5f, 400), .AddMoScore = 300};
  record.PlayerAndRobotsAtLoc[2]->ObjAngle = UpProtocolItem::AngleOf(359.5f);
  // Whole degrees count 200/3 each and the rest counts in hundredths: 359 gives 23933, and 0.5
  // another 50.
  EXPECT_EQ(record.PlayerAndRobotsAtLoc[2]->ObjAngle, 23983);
  // Two bytes of flags, 0x20 marking the third seat; no hits; the clock 300 as 1, 44. Then 1.234
  // is cut to 123 hundredths and -0.5 is -50, 0xFFCE. 400 is 40000, 0x9C40, more than a signed
  // 16-bit number holds. The score 300 is capped at 255.
  EXPECT_EQ(record.ToRightAlignByteArray(),
            (Bytes{2, 0x20, 0, 0, 1, 44, 0, 123, 0xFF, 0xCE, 0x9C, 0x40, 255, 255, 0, 119, 0}));
  record.PlayerAndRobotsAtLoc[2].reset();
  HitData hit{.fromUserLoc = 3, .SMsgIdx = 7, .SkillID = 1001, .EndPos = Vec3(1, 2, 3)};
  // Seats 2 and 5 set the bits 1 and 4, which makes 0x12 in the packet below.
  for (const int seat : {2, 5}) hit.setToUserLoc(seat);
  record.hitDatas = {hit};
  EXPECT_EQ(record.ToRightAlignByteArray(), (Bytes{2, 0, 0, 1, 1, 44, 3, 7, 0x12, 3, 0xE9, 0, 100, 0, 200, 1, 44}));
}

TEST_F(ServedFightTest, EverybodySeesWhatEachTells) {
  MightUpProtocol record = Next();
  record.PlayerAndRobotsAtLoc[0] = Running();
  Tell(Anna, record);
  const DownProtocolItem seen = Picture().PlayerAndRobots[0];
  const UpProtocolItem told = Running();
  EXPECT_TRUE(seen.isOnline);
  EXPECT_EQ(seen.BackClientClock, record.UpClientClock);
  EXPECT_TRUE(Near(seen.Pos, told.Pos, 1e-4f));
  EXPECT_TRUE(Near(seen.FlyToPos, told.FlyToPos, 1e-4f));
  EXPECT_EQ(std::tie(seen.ObjAngle, seen.PersonAngle, seen.MoveAngle, seen.SMsgIdx, seen.PState, seen.isFish),
            std::tie(told.ObjAngle, told.PersonAngle, told.MoveAngle, told.SMsgIdx, told.PState, told.isFish));
  EXPECT_TRUE(seen.isEnemyInk && !seen.isNoInk);
  EXPECT_FALSE(Picture().PlayerAndRobots[2].isOnline) << "nobody has said yet where the robot stands";
}

// Each picture is for everybody: what one client makes up must not spoil it.
TEST_F(ServedFightTest, AnActionThatNobodyKnowsSpoilsNoPicture) {
  MightUpProtocol record = Next();
  record.PlayerAndRobotsAtLoc[0] = Running();
  // Anna's fighter comes before Berta's in the picture. If writer and reader disagreed on how many
  // bytes an item with this state takes, Berta's would be read from the wrong place.
  record.PlayerAndRobotsAtLoc[0]->PState = 0xFF;
  Tell(Anna, record);
  record = Next();
  record.PlayerAndRobotsAtLoc[1] = Running();
  Tell(Berta, record);
  EXPECT_TRUE(Near(Picture().PlayerAndRobots[1].FlyToPos, Running().FlyToPos, 1e-4f));
}

// Packets get lost, come late and come twice.
TEST_F(ServedFightTest, EachHitCountsOnce) {
  const MightUpProtocol first = Hitting(1, 1, 2);
  MightUpProtocol second = Hitting(2, 1, 2);
  second.PlayerAndRobotsAtLoc[0].emplace().AddMoScore = 7;
  // harm counts in hundredths of a point, one entry for each hit: 6000 takes 60 of 100.
  const ClientNews costs{.t = 1500, .harm = {6000}};
  Tell(Anna, second, costs);
  Tell(Anna, second, costs);
  // An older clock comes last. It is ignored, as is the repetition before it, so the fighter is
  // left with 100 - 60 = 40 and the score with 7.
  Tell(Anna, first, costs);
  EXPECT_EQ(Picture().PlayerAndRobots[1].Blood, 40);
  EXPECT_EQ(fight.Score(1), 7);
  Tell(Anna, Hitting(3, 1, 2), costs);
  const DownProtocolItem dead = Picture().PlayerAndRobots[1];
  EXPECT_TRUE(dead.Blood == 0 && dead.KillMeUserLoc == 1 && dead.KillMeSkillId == 1001);
  Tell(Anna, Hitting(4, 1, 2), costs);
  EXPECT_EQ(fight.Results(), "1001,1,0,7;1002,0,1,0;-5,0,0,0");
  host::FightReport annas, bertas;
  fight.Report(Anna, annas);
  fight.Report(Berta, bertas);
  EXPECT_TRUE(annas.best && annas.kills == 1 && annas.rank == 1);
  EXPECT_TRUE(!bertas.best && bertas.deaths == 1 && bertas.rank == 2 && bertas.sideRank == 1);
  for (int tick = 0; tick < 80; ++tick) fight.Step();
  EXPECT_EQ(Picture().PlayerAndRobots[1].Blood, 0) << "Berta isn't heard: her fighter would stand there defenceless";
  // One record from her is enough: the time she had to wait is long over, so the next Step brings
  // her back with 100.
  Tell(Berta, Next());
  fight.Step();
  EXPECT_EQ(Picture().PlayerAndRobots[1].Blood, 100);
}

TEST_F(ServedFightTest, NobodySpeaksForOthers) {
  // Seat 3 is the robot, which Anna runs. So Berta may speak neither for it nor for seat 1, and
  // the hit, the place, the score and the harm all come to nothing.
  MightUpProtocol record = Hitting(1, 3, 1);
  record.PlayerAndRobotsAtLoc[0] = record.PlayerAndRobotsAtLoc[2] = Running();
  record.PlayerAndRobotsAtLoc[0]->AddMoScore = 200;
  Tell(Berta, record, {.t = 1500, .harm = {9000}, .hp = {1, -9000, 0}});
  EXPECT_EQ(Picture().PlayerAndRobots[0].Blood, 100);
  EXPECT_EQ(Vec3(Picture().PlayerAndRobots[0].Pos), Vec3(0));
  EXPECT_EQ(fight.Score(1), 0);
  fight.SetOnline(Anna, false);
  // ShareRobots returns whether the drivers have changed, and Drivers lists a role with the robots
  // it runs.
  EXPECT_TRUE(fight.ShareRobots()) << "her robots go to the next one";
  EXPECT_EQ(fight.Drivers(), "1002:-5");
  fight.SetOnline(Anna, true);
  fight.Take(Anna, Record(1));
  fight.ShareRobots();
  EXPECT_EQ(fight.Decider(), Berta) << "Anna doesn't know what happened meanwhile";
}

// Nobody gets tens of thousands of messages at once when he comes late.
TEST_F(ServedFightTest, ALongFightsInkIsToldInFewMessages) {
  constexpr int Messages = 30000;
  InkMessage ink;
  ink.stamps.resize(6);
  for (int i = 0; i < Messages; ++i) {
    // The moment tells the messages apart, so that at the end a lost one shows in the number of
    // different moments.
    ink.moment = static_cast<uint32_t>(i);
    const Bytes bytes = InFightMessages::WriteCmd(ink);
    ByteWriter packet;
    // A packet is the sender, the number of messages, then each message behind its 16-bit length.
    packet.I32(i % 2 ? Anna : Robot);
    packet.I16(1);
    packet.I16(static_cast<int16_t>(bytes.size()));
    packet.Raw(bytes);
    GameObject told;
    fight.Keep(told.Put("m", packet.bytes));
    // It claims nine messages and ends within the first.
    fight.Keep(told.Put("m", Bytes{0, 0, 0, 1, 0, 9, 0, 7}));  // malformed
  }
  const std::vector<GameObject::Ptr> all = fight.KeptSince(-1);
  // The two senders take turns, so packing only neighbours of the same sender would still leave
  // 30000 packets.
  EXPECT_LT(all.size(), 500U);
  std::set<uint32_t> moments;
  for (const GameObject::Ptr& message : all) {
    ByteReader packet(message->GetBytes("m"));
    packet.I32();
    for (int left = packet.I16(); left > 0; --left)
      if (const auto read = std::dynamic_pointer_cast<InkMessage>(InFightMessages::Read(packet.Raw(packet.U16()))))
        moments.insert(read->moment);
    EXPECT_TRUE(!packet.Failed() && packet.Left() == 0);
  }
  EXPECT_EQ(moments.size(), static_cast<size_t>(Messages));
}

TEST(ServedFightOf, RobotsAreSharedFairly) {
  constexpr int Clara = 1003;
  ServedFight fight(12, 1, Anna, {{Anna, 1}, {Berta, 2}, {Clara, 3}, {-4, 4}, {-5, 5}, {-6, 6}, {-7, 7}, {-8, 8}});
  EXPECT_EQ(fight.Drivers(), "1001:-5,-7#1002:-4,-8#1003:-6");
  for (const int role : {Anna, Berta}) {
    fight.SetOnline(role, true);
    fight.Take(role, Record(1));
  }
  EXPECT_TRUE(fight.ShareRobots());
  EXPECT_EQ(fight.Drivers(), "1001:-5,-7#1002:-4,-6,-8") << "Clara never came";
  EXPECT_FALSE(fight.ShareRobots());
  // Anna stays online all the time but tells nothing, and that alone costs her the robots. Berta's
  // clock starts at 2 because she has told 1 before.
  for (int tick = 0; tick < 50; ++tick) {
    fight.Step();
    fight.Take(Berta, Record(static_cast<int16_t>(2 + tick)));
  }
  EXPECT_TRUE(fight.ShareRobots());
  EXPECT_EQ(fight.Drivers(), "1002:-4,-5,-6,-7,-8") << "Anna isn't heard any more";
}

// Fights with random weapons and brawls tell the dead what comes next; some brawls end with a number of kills.
TEST(ServedFightOf, TheDeadLearnWhatComesNext) {
  constexpr int RandomWeapons = 2, BrawlForKills = 4, Gun = 14001;
  // The test counts on this being the only weapon there: the first death must bring it, and the
  // second finds no other and gives 0.
  GameCache::Items.Add({.ID = Gun,
                        .Subtype1 = static_cast<int>(TbItemSubType1::武器),
                        .Subtype2 = static_cast<int>(TbItemSubType2::机枪)});
  for (const int style : {RandomWeapons, BrawlForKills}) {
    ServedFight fight(12, style, Anna, {{Anna, 1}, {Berta, 2}});
    for (const int role : {Anna, Berta}) fight.SetOnline(role, true);
    GameObject map;
    fight.SetRoomInfo(Anna, map.Put("mlc", 3));
    fight.SetRoomInfo(Berta, map.Put("mlc", 1));
    int16_t clock = 0;
    const auto die = [&] {
      MightUpProtocol record = Record(++clock);
      record.PlayerAndRobotsAtLoc[1].emplace();
      fight.Take(Berta, record);
      // Berta has just told that she stands there, and 10000 is the whole of her blood. The
      // picture is taken before the steps, because it is while she is dead that it says what comes
      // next.
      fight.Take(Anna, Hitting(clock, 1, 2), {.harm = {10000}});
      MightDownProtocol picture;
      EXPECT_TRUE(picture.FromBytes(*fight.Picture(), static_cast<FightStyle>(style)));
      // She has to go on talking, for a fighter who isn't heard doesn't come back, and the next
      // die needs her alive.
      for (int tick = 0; tick < 80; ++tick) {
        fight.Take(Berta, Record(++clock));
        fight.Step();
      }
      return picture.PlayerAndRobots[1];
    };
    const DownProtocolItem first = die(), second = die();
    if (style == RandomWeapons) {
      EXPECT_EQ(first.randomWeaponId, Gun);
      EXPECT_EQ(second.randomWeaponId, 0) << "another one than he has";
      continue;
    }
    EXPECT_TRUE(first.randomLivePoint == 1 && second.randomLivePoint == 2);
    // Two deaths are behind her, so with k kills to reach the loop adds k - 2, and the fight must
    // not be over before the last.
    for (int more = 2; more < FightRules::Of(FightStyle::目标击败).kills; ++more) {
      EXPECT_FALSE(fight.IsOver());
      die();
    }
    EXPECT_TRUE(fight.IsOver());
    EXPECT_TRUE(fight.HasWon(Anna) && !fight.HasWon(Berta));
  }
}

// Who tells nothing but his record is served by the game's tables.
using PlainFight = ClientTest;
TEST_F(PlainFight, TheServerWorksOutWhatHappens) {
  constexpr int Weapon = 1001;
  LoadTables();
  GameCache::RoomInfo->SetMFightStyle(FightStyle::占地);
  ServedFight fight(12, 1, Anna, {{Anna, 1}, {Berta, 2}});
  RoomUserInfo worn;
  // WeaponID is an item's ID, so the item is looked up by its skill, the one that Hitting uses.
  worn.UserEquips.WeaponID = std::ranges::find(GameCache::Items, Weapon, &Item::SkillID1)->ID;
  for (const int loc : {1, 2}) fight.Equip(loc, worn);
  for (const int role : {Anna, Berta}) fight.SetOnline(role, true);
  const auto blood = [&] {
    MightDownProtocol picture;
    EXPECT_TRUE(picture.FromBytes(*fight.Picture(true), FightStyle::占地));
    return picture.PlayerAndRobots[1].Blood;
  };
  MightUpProtocol berta = Record(1);
  berta.PlayerAndRobotsAtLoc[1].emplace();
  fight.Take(Berta, berta);
  // No harm is told here, so the server takes it from the skill's AttackValue.
  fight.Take(Anna, Hitting(1, 1, 2));
  const int hurt = blood();
  EXPECT_NEAR(hurt, 100 - GameCache::BaseSkills[Weapon].AttackValue, 10);
  for (int tick = 0; tick < 40; ++tick) fight.Step();
  EXPECT_GT(blood(), hurt) << "the own ink heals";
  // Told harm is taken as it is: 10000 takes all of Anna's blood, and the points go to side 0,
  // Berta's.
  fight.Take(Berta, Hitting(2, 2, 1), {.t = 1500, .harm = {10000}});
  EXPECT_EQ(fight.Score(0), GameCache::FightBaseData->SkillScore) << "a few points: ground decides";
  // The hit above used clock 2, so a record that is to count needs 3.
  berta.UpClientClock = 3;
  berta.PlayerAndRobotsAtLoc[1]->PState = UpProtocolItem::StateOf(SkillState::落水, SkyType::地面);
  fight.Take(Berta, berta);
  EXPECT_EQ(blood(), 0);
}

// Things, falls and help on an island; what somebody wants counts when he may have it.
TEST_F(PlainFight, AnIslandHasItsRules) {
  LoadTables();
  GameCache::DataAssetBundle = Bundle::Open(Files::Shipped() + "/Data/Data.rs");
  GameCache::RoomInfo->SetMFightStyle(FightStyle::大逃杀);
  std::vector<host::Seat> seats{{Anna, 1}, {Berta, 2}};
  for (int loc = 3; loc <= 16; ++loc) seats.push_back({-loc, loc});
  // With teams of four, seats 1 to 4 are mates, and so are 5 to 8: Anna with Berta, robot -5 with
  // -6.
  host::RoyaleFight fight({.number = 12, .owner = Anna, .seats = seats, .royale = {.things = 1, .zone = 1, .team = 4}});
  for (const host::Seat& seat : seats) fight.Equip(seat.loc, {});
  for (const int role : {Anna, Berta}) fight.SetOnline(role, true);
  // Filled with the same number as things above, so the test's list shows where the server has
  // laid its things.
  DtsItems::Fill(1, {});
  const DTSItem thing = GameCache::DTSItemList.at(1);
  int16_t clock = 0;
  const auto stand = [&](int role, int seat, Vec3 place, std::vector<DTSItem> wishes = {}, std::vector<int> hits = {}) {
    ChickUpProtocol record;
    record.UpClientClock = ++clock;
    record.PlayerAndRobotsAtLoc[static_cast<size_t>(seat - 1)] = {.Pos = place};
    record.DtsChangeItem = wishes;
    for (const int victim : hits) record.hitDatas.emplace_back(Hitting(0, seat, victim).hitDatas[0]);
    const auto read = fight.Read(record.ToRightAlignByteArray());
    ASSERT_TRUE(read);
    fight.Take(role, *read, {.harm = std::vector<int16_t>(hits.size(), 10000)});
  };
  ChickDownProtocol picture;
  // The reference points into picture, which the next call overwrites; a value that is to last
  // must be copied.
  const auto look = [&]() -> const std::vector<DownProtocolItem>& {
    EXPECT_TRUE(picture.FromBytes(*fight.Picture(), FightStyle::大逃杀));
    return picture.PlayerAndRobots;
  };
  DTSItem wish{.Index = thing.Index, .Effect = true};
  wish.Holder = 1;
  stand(Anna, 1, thing.Point + Vec3(50, 0, 0), {wish});
  look();
  EXPECT_TRUE(picture.receiveDtsItemData.empty()) << "it is far away";
  stand(Anna, 1, thing.Point, {wish});
  look();
  ASSERT_FALSE(picture.receiveDtsItemData.empty());
  EXPECT_EQ(picture.receiveDtsItemData[0].Holder, 1);

  stand(Berta, 2, thing.Point + Vec3(30, 0, 0));
  // The robot's record must come from the one who runs it, or it would be ignored.
  stand(fight.DriverOf(-5), 5, thing.Point + Vec3(10, 0, 0));
  // One record hits both, with 10000 each: it spares Berta in the same team, while the robot of
  // another team goes down.
  stand(Anna, 1, thing.Point, {}, {2, 5});
  EXPECT_EQ(look()[1].Blood, 100) << "his mate";
  // Down means that some blood is left and the state is 9; a dead fighter has none.
  const auto isDown = [&] { return look()[4].Blood > 0 && look()[4].PState == 9; };
  EXPECT_TRUE(isDown()) << "others can help him up";
  // A mate beside him holds on: a hit without a weapon.
  const auto help = [&](double seconds, bool holds) {
    for (double passed = 0; passed < seconds; passed += host::ServedFight::Tick) {
      ChickUpProtocol record;
      record.UpClientClock = ++clock;
      record.PlayerAndRobotsAtLoc[5] = {.Pos = thing.Point + Vec3(11, 0, 0)};
      if (holds) record.hitDatas.push_back({.fromUserLoc = 6, .toUserLocs = 1 << 4});
      for (const int role : {Anna, Berta}) fight.Take(role, record);  // one of them runs him
      fight.Step();
    }
  };
  // Longer than the 5.5 seconds that do help below, so the time alone can't be the reason.
  help(6, false);
  EXPECT_TRUE(isDown()) << "to stand there is not enough";
  help(5.5, true);
  EXPECT_FALSE(isDown());
  EXPECT_NEAR(look()[4].Blood, 7, 1) << "10 hit points";
  stand(Anna, 1, thing.Point, {}, {5});
  EXPECT_TRUE(isDown());
  stand(Anna, 1, thing.Point, {}, {5});
  EXPECT_EQ(look()[4].Blood, 0);
}

TEST(ServedFightOf, ThirtyTwoOnAnIsland) {
  ServedFight fight(12, static_cast<int>(FightStyle::大逃杀), Anna, {{Anna, 1}, {-32, 32}});
  fight.SetOnline(Anna, true);
  ChickUpProtocol record, read;
  // back() is seat 32, the last there is, where a list or its flags one short would show.
  record.PlayerAndRobotsAtLoc.back() = Running();
  ASSERT_TRUE(read.FromBytes(record.ToRightAlignByteArray()));
  fight.Take(Anna, read);
  ChickDownProtocol picture;
  ASSERT_TRUE(picture.FromBytes(*fight.Picture(), FightStyle::大逃杀));
  EXPECT_TRUE(Near(picture.PlayerAndRobots.back().Pos, Running().Pos, 1e-4f));
}

template <class Message>
Message Made(auto set) {
  // Messages have virtual functions, so the designated initialisers used for records don't work
  // for them; a function sets the members instead.
  Message message;
  set(message);
  return message;
}

// Byte for byte, as others know them.
TEST(InFightMessagesTest, WhatModesAndFightersTell) {
  const auto car = Made<StationValueMessage>([](auto& told) { told.LeftValue = 99, told.RightValue = 37; });
  const auto area = Made<GrabLandScoreMessage>([](auto& told) { told.isLeftColor = 1, told.leftScore = 7; });
  const auto box = Made<RandomPopMessage>([](auto& told) { told.buffIndexInList = 2, told.buffID = 300; });
  const auto risen = Made<GenerateItemMessage>([](auto& told) { told.IntArray = {7, 9}; });
  const auto burst = Made<ItemDieMessage>([](auto& told) { told.intVector2 = {3, Robot}; });
  // Less than a hundredth of a second counts as no time, and the message ends after that 0.
  const auto stands = Made<LeftJoyMessage>([](auto& told) { told.MoveTime = 0.005f; });
  const auto walks = Made<LeftJoyMessage>(
      [](auto& told) { told.MoveTime = 0.1f, told.Joy = JoystickState::移动, told.JoyVec = {1, -1.5f}; });
  // This byte is cut, not rounded: 359.5 / 1.5 is 239.67 and goes out as 239, 0xEF.
  const auto turns = Made<RightJoyMessage>([](auto& told) { told.EulerAngles.y = 359.5f; });
  const auto map = Made<MapIndexMessage>([](auto& told) { told.dic = {{7, 3, -1}}; });
  // The first two bytes are the message's number, high byte first: 0x2727 is 10023.
  const std::pair<const BaseMessage*, Bytes> told[] = {
      {&car, {0x27, 0x27, 0, 0, 0, 99, 0, 0, 0, 37}},
      {&area, {0x27, 0x2A, 1, 7, 0}},
      {&box, {0x27, 0x2B, 0, 2, 1, 44}},
      {&risen, {0x36, 0xB1, 0, 0, 0, 2, 0, 0, 0, 7, 0, 0, 0, 9}},
      {&burst, {0x36, 0xB2, 0, 0, 0, 3, 0xFF, 0xFF, 0xFF, 0xFB}},
      {&stands, {0x27, 0x17, 0}},
      {&walks, {0x27, 0x17, 10, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0xFF, 0xFF}},
      {&turns, {0x27, 0x12, 0xEF}},
      {&map, {0x4E, 0x21, 0, 0, 0, 1, 0, 0, 0, 7, 3, 0xFF, 0xFF}},
  };
  for (const auto& [message, bytes] : told) {
    EXPECT_EQ(InFightMessages::WriteCmd(*message), bytes);
    const auto read = InFightMessages::Read(bytes);
    ASSERT_TRUE(read);
    // Comparing the bytes written again covers every member that goes over the wire, whatever the
    // message's type.
    EXPECT_EQ(InFightMessages::WriteCmd(*read), bytes);
  }
}

TEST(InFightMessagesTest, WhereMonstersAndTheCarAre) {
  const auto numbers = [](const BaseMessage& message) {
    const GameObject::Ptr told = MonsterMessageManager::Write(1, message);
    const auto again = MonsterMessageManager::Write(1, *MonsterMessageManager::Read(*told));
    EXPECT_EQ(*again->Get<std::vector<int16_t>>("i"), *told->Get<std::vector<int16_t>>("i"));
    return *told->Get<std::vector<int16_t>>("i");
  };
  const auto all = Made<MonsterPlacesMessage>([](auto& told) { told.monsters = {{4, Vec3(1, -2, 3.5f), 300.25f, 1}}; });
  // Places count in hundredths, and 300.25 degrees is 300 * 200 / 3 + 25 = 20025.
  EXPECT_EQ(numbers(all), (std::vector<int16_t>{0, 1000, 1, 4, 100, -200, 350, 20025, 1}));
  const auto car = Made<StationTransforMessage>([](auto& told) {
    told.position = Vec3(1, 0, 2), told.heading = 90, told.transportStation = 2;
    told.currentIndex = 3, told.nextIndex = 4, told.transportTowerColor = StationTransforMessage::Left;
  });
  EXPECT_EQ(numbers(car), (std::vector<int16_t>{10022, 100, 0, 200, 1000, 6000, 2, 3, 4, 1}));
  const auto hit = Made<DeedMessage>([](auto& told) { told.numbers = {0, 4, -123, 1}; });
  EXPECT_EQ(numbers(hit), (std::vector<int16_t>{15000, -1230, 1, 3}));
}

// The server reads along: so it knows who wins.
TEST(ServedFightOf, AModeEndsAsItsClientTells) {
  const auto told = [](int sender, const BaseMessage& message) {
    const Bytes bytes = InFightMessages::WriteCmd(message);
    ByteWriter packet;
    packet.I32(sender), packet.I16(1), packet.I16(static_cast<int16_t>(bytes.size())), packet.Raw(bytes);
    GameObject object;
    return object.Put("m", packet.bytes);
  };
  const auto begun = [](FightStyle style) {
    auto fight = std::make_unique<ServedFight>(12, static_cast<int>(style), Anna,
                                               std::vector<host::Seat>{{Anna, 1}, {Berta, 2}});
    for (const int role : {Anna, Berta}) fight->SetOnline(role, true), fight->Take(role, Record(1));
    return fight;
  };
  const auto car = begun(FightStyle::运输);
  auto value = Made<StationValueMessage>([](auto& told) { told.LeftValue = 40, told.RightValue = 99; });
  car->Hear(Berta, told(Berta, value));
  EXPECT_EQ(car->Score(1), 0) << "she doesn't decide";
  car->Hear(Anna, told(Anna, value));
  // Side 1 has what the left value lacks to 100: 100 - 40 = 60. At a left value of 0 the fight
  // ends.
  EXPECT_TRUE(car->Score(1) == 60 && !car->IsOver());
  value.LeftValue = 0;
  car->Hear(Anna, told(Anna, value));
  EXPECT_TRUE(car->IsOver() && car->HasWon(Anna));

  const auto balloons = begun(FightStyle::抢气球);
  // y names the fighter, and only the client that runs him is heard; the point goes to his side.
  const auto burst = Made<ItemDieMessage>([](auto& told) { told.intVector2.y = Berta; });
  balloons->Hear(Anna, told(Anna, burst));
  EXPECT_EQ(balloons->Score(0), 0) << "Anna doesn't run her";
  balloons->Hear(Berta, told(Berta, burst));
  EXPECT_EQ(balloons->Score(0), 1);
}

TEST(ServerEventListenerTest, KnowsWhoIsInTheCity) {
  Scope scope;
  std::string changes;
  const auto note = [&](Event<int>& event, const char* what) {
    // A change told for any other role leaves a "?" and so spoils the comparison at the end.
    event.Add(scope, [&changes, what](int role) { changes += role == Berta ? what : "?"; });
  };
  note(GameCache::OnSitChange, "sits ");
  note(GameCache::OnCoordChange, "moves ");
  note(GameCache::OnNameOrTittleChange, "name ");
  GameObject user;
  user.Put("gid", Berta).Put("zc", 2).Put("sitID", 3);
  EXPECT_FALSE(ServerEventListener::ZhuchengUserInfoFmt(user)) << "nobody has told of her yet";
  const ZhuchengUserInfo* const berta = ServerEventListener::ZhuchengUserInfoFmt(user.Put("zc", 1));
  ASSERT_TRUE(berta);
  EXPECT_TRUE(berta->pos.x >= 7.46f && berta->pos.x <= 13.46f && berta->pos.y == 0.211f);
  GameObject news;
  news.Put("gid", Berta).Put("zc", 2).Put("x", 1.0f).Put("y", 0.0f).Put("z", 2.0f).Put("name", std::string("墨"));
  ServerEventListener::ZhuchengUserInfoFmt(news);
  // Read through the pointer from before: news changes the entry in place.
  EXPECT_EQ(berta->pos, Vec3(1, 0, 2));
  EXPECT_TRUE(berta->name == "墨" && berta->sitID == 3);
  EXPECT_EQ(changes, "sits name ") << "who sits doesn't move";
}

TEST(PlayerOperTest, EachHandIsAByte) {
  for (int value = 0; value <= 255; ++value) {
    PlayerOper hands;
    hands.SetLeftValue(static_cast<uint8_t>(value));
    hands.SetRightValue(static_cast<uint8_t>(value));
    // Left keeps only angles and turns the rest into 255. Right also keeps buttons and 255, but
    // turns others into 0: 200 becomes 255 on the left and 0 on the right, 242 becomes 255 and
    // 242.
    const bool isAngle = value <= 180, isButton = value >= 240 && value <= 245;
    EXPECT_EQ(hands.LeftValue(), isAngle ? value : 255);
    EXPECT_EQ(hands.RightValue(), isAngle || isButton || value == 255 ? value : 0);
    EXPECT_EQ(hands.IsHaveOper(), isButton) << value;
  }
}

TEST(InFightMessagesTest, ComeBackAsTheyWere) {
  SkillMessage shot;
  shot.SkillID = 1001;
  shot.StartPos = {1, 2, 3};
  shot.EndPos = {-4, 5, 6.5f};
  shot.SkillMsgIdx = 1001;
  shot.SkillPargam = 1001001;  // another weapon
  Bytes bytes = InFightMessages::WriteCmd(shot);
  const auto read = std::dynamic_pointer_cast<SkillMessage>(InFightMessages::Read(bytes));
  ASSERT_TRUE(read);
  EXPECT_EQ(std::tie(read->SkillID, read->StartPos, read->EndPos, read->SkillMsgIdx, read->SkillPargam),
            std::tie(shot.SkillID, shot.StartPos, shot.EndPos, shot.SkillMsgIdx, shot.SkillPargam));
  // A coordinate that is no number makes the whole message unreadable, and Read gives null.
  shot.EndPos.y = std::numeric_limits<float>::quiet_NaN();
  EXPECT_FALSE(InFightMessages::Read(InFightMessages::WriteCmd(shot)));
  // bytes still holds the message from before the NaN. Up to three random bytes change in each
  // copy and the results are not looked at: the readers must only get through without crashing.
  for (int round = 0; round < 20000; ++round) {
    Bytes broken = bytes;
    for (int i = 0; i < 3; ++i)
      broken[static_cast<size_t>(Random::Range(0, static_cast<int>(broken.size())))] =
          static_cast<uint8_t>(Random::Range(0, 256));
    InFightMessages::Read(broken);
    MightUpProtocol().FromBytes(broken);
  }
}

}  // namespace
