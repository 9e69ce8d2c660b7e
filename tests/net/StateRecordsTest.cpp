// What clients of a fight and its server tell each other: each side reads what the other one writes.
#include "fight/link/StateRecords.h"

#include <gtest/gtest.h>

#include "data/FightRules.h"
#include "engine/base/random.h"
#include "engine/net/bytes.h"
#include "fight/link/FightProtocol.h"
#include "fight/link/InFightMessages.h"
#include "fight/link/SharedInk.h"
#include "fight/skills/SkillMessage.h"
#include "host/Room.h"
#include "host/ServedFight.h"

namespace {

using host::ClientRecord, host::ServedFight;

// People have positive ids and robots negative ones; a robot's state is told by the client that
// the fight names as its driver.
constexpr int Anna = 1001, Berta = 1002, Robot = -5;

// The numbers in this state differ from zero and from one another, so a field that is dropped or
// swapped on the wire fails a comparison.
FighterState Running() {
  return {.place = {12.34f, -0.5f, -7},
          .heading = 270,
          .figureHeading = 90,
          .moveAngle = 46,
          .form = SelfMode::墨鱼,
          .ink = MsgInkLocation::敌方,
          .jump = SkyType::滞空,
          .action = SkillState::大跳跃,
          .step = 254,
          .flyTo = {1, 2, 3}};
}

class ServedFightTest : public testing::Test {
 protected:
  // Seats are numbered from 1 here but indexed from 0 in records and pictures: Anna's seat 1 is
  // seats[0], the robot's seat 3 is seats[2].
  ServedFight fight{12, 1, Anna, {{Anna, 1}, {Berta, 2}, {Robot, 3}}};
  int16_t clock = 0;
  void SetUp() override {
    fight.SetOnline(Anna, true);
    fight.SetOnline(Berta, true);
  }
  // Sends a record through its bytes and back, as a packet travels. The result of Read is
  // dereferenced unchecked, so the record has to be one that Read accepts. Each event takes four
  // numbers in `events`, and `first` is the running number of the first event in the list, counted
  // in events and not in numbers.
  void Tell(int role, const UpRecord& record, std::vector<int16_t> events = {}, int first = 0) {
    fight.Take(role, {.record = *ClientRecord::Read(record.ToBytes()), .time = 1500, .first = first, .events = events});
  }
  // The clock rises with each call, whoever speaks. Records made beforehand can therefore be told
  // in the wrong order to play late packets.
  UpRecord Next() { return {.clock = ++clock}; }
  // Reads the fight's bytes as a client does. The two flags have to suit the style of the fight,
  // since the reader is told them rather than finding them out; this fixture's style needs
  // neither.
  DownRecord Picture() { return *DownRecord::Read(*fight.Picture(), false, false); }
};

// Members go over the wire by their names; those that are optional only when they are told.
TEST(FightProtocolTest, MessagesArriveWhole) {
  // isGuild is left unset on purpose: an unset optional member must not be written at all, and
  // must still be unset after reading.
  const JoinServer join{.grid = 12, .gid = Anna, .rt = {50, 0, 31}, .reconnect = true, .since = 700};
  Bytes bytes;
  GameObject::Of(join)->WriteTo(bytes);
  const GameObject::Ptr read = GameObject::ReadFrom(bytes);
  ASSERT_TRUE(read);
  EXPECT_FALSE(read->Has("isGuild"));
  const auto told = read->As<JoinServer>();
  EXPECT_EQ(std::tie(told.grid, told.gid, told.rt, told.reconnect, told.since, told.isGuild),
            std::tie(join.grid, join.gid, join.rt, join.reconnect, join.since, join.isGuild));
  // A value of the wrong type counts as not told: the string leaves grid at 0, and the float
  // leaves since empty.
  GameObject odd;
  odd.Put("grid", std::string("12")).Put("since", 1.5f);
  EXPECT_EQ(odd.As<JoinServer>().grid, 0) << "of another type";
  EXPECT_FALSE(odd.As<JoinServer>().since);
}

TEST(FightProtocolTest, NumbersTakeFewBits) {
  BitWriter writer;
  // With maxima 5, 2, 2, 1 and 255 the numbers need 3 + 2 + 2 + 1 + 8 = 16 bits, which is exactly
  // two bytes. No spare bit is left over, so the single Bit() after the last number already runs
  // past the end and has to set Failed().
  const std::pair<int, int> numbers[] = {{5, 5}, {0, 2}, {2, 2}, {1, 1}, {200, 255}};
  for (const auto& [value, max] : numbers) writer.Number(value, max);
  EXPECT_EQ(writer.bytes.size(), 2u);
  BitReader reader(writer.bytes);
  for (const auto& [value, max] : numbers) EXPECT_EQ(reader.Number(max), value);
  EXPECT_FALSE(reader.Failed());
  reader.Bit();
  EXPECT_TRUE(reader.Failed());
}

TEST_F(ServedFightTest, EverybodySeesWhatEachTells) {
  UpRecord record = Next();
  record.seats[0] = Running();
  Tell(Anna, record);
  const ToldFighter seen = *Picture().seats[0];
  const FighterState told = Running();
  EXPECT_TRUE(seen.online);
  // The picture gives back the clock of the last record taken from this player, and the time of
  // 1500 that Tell sends comes out as 1.5. Positions are compared with a tolerance, angles and
  // steps exactly.
  EXPECT_EQ(seen.heard, record.clock);
  EXPECT_FLOAT_EQ(static_cast<float>(seen.time), 1.5f);
  EXPECT_TRUE(Near(seen.state.place, told.place, 0.01f));
  EXPECT_TRUE(Near(seen.state.flyTo, told.flyTo, 0.01f));
  EXPECT_EQ(std::tie(seen.state.heading, seen.state.figureHeading, seen.state.moveAngle, seen.state.step),
            std::tie(told.heading, told.figureHeading, told.moveAngle, told.step));
  EXPECT_TRUE(seen.state.form == told.form && seen.state.ink == told.ink && seen.state.jump == told.jump &&
              seen.state.action == told.action);
  EXPECT_FALSE(Picture().seats[2]->online) << "nobody has said yet where the robot stands";
}

// Each picture is for everybody: what one client makes up must not spoil it.
TEST_F(ServedFightTest, AnActionThatNobodyKnowsSpoilsNoPicture) {
  UpRecord record = Next();
  record.seats[0] = Running();
  // The record still passes ClientRecord::Read, or Tell could not dereference it; the odd action
  // is turned into None by the time the picture is read. Berta's flyTo is checked as well, to show
  // that the seats after the changed one still read correctly.
  record.seats[0]->action = static_cast<SkillState>(15);
  Tell(Anna, record);
  record = Next();
  record.seats[1] = Running();
  Tell(Berta, record);
  const std::optional<DownRecord> picture = DownRecord::Read(*fight.Picture(), false, false);
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->seats[0]->state.action, SkillState::None);
  EXPECT_TRUE(Near(picture->seats[1]->state.flyTo, Running().flyTo, 0.01f));
}

// Packets get lost, come late and come twice; clients tell each event until it is confirmed.
TEST_F(ServedFightTest, EachHitCountsOnce) {
  // A hit names the seat that is hit, the seat that hits, the weapon and the change of health in
  // hundredths: -6000 takes 60 of 100. An event that begins with 0 adds to a score instead, here 7
  // to seat 1.
  const std::vector<int16_t> hit{2, 1, 1001, -6000}, both{2, 1, 1001, -6000, 0, 1, 0, 7};
  const UpRecord first = Next(), second = Next();
  Tell(Anna, second, both);
  Tell(Anna, second, both);
  // This record has the lower clock and arrives last. Its hit bears number 0, which has been
  // counted, so health stays at 100 - 60 = 40.
  Tell(Anna, first, hit);
  EXPECT_EQ(Picture().seats[1]->health, 40);
  EXPECT_EQ(fight.Score(1), 7);
  Tell(Anna, Next(), both);
  EXPECT_EQ(Picture().seats[1]->health, 40) << "told again, as its confirmation got lost";
  // `both` held the events 0 and 1, so number 2 is a new one. It would take 60 from the remaining
  // 40, and health stops at 0 instead of going below.
  Tell(Anna, Next(), hit, 2);
  const ToldFighter dead = *Picture().seats[1];
  EXPECT_EQ(std::tie(dead.health, dead.killer, dead.killedBy, dead.deaths), std::tuple(0, 1, 1001, 1));
  // Event 3 is new too, but it hits somebody who is dead: no second kill or death may be counted.
  // Anna's 107 are the 7 told above and 100 gained by bringing Berta down.
  Tell(Anna, Next(), hit, 3);
  EXPECT_EQ(fight.Results(), "1001,1,0,107;1002,0,1,0;-5,0,0,0");
  for (int tick = 0; tick < 80; ++tick) fight.Step();
  EXPECT_EQ(Picture().seats[1]->health, 0) << "Berta isn't heard: her fighter would stand there defenceless";
  // Coming back takes both the waiting time and a sign of life. The 80 steps have used up the
  // time, so one record and one more step are enough.
  Tell(Berta, Next());
  fight.Step();
  EXPECT_EQ(Picture().seats[1]->health, 100);
}

TEST_F(ServedFightTest, NobodySpeaksForOthers) {
  UpRecord record = Next();
  record.seats[0] = record.seats[2] = Running();
  // Berta tells of Anna's seat and the robot's, and of a hit and a score. She is neither their
  // driver nor the one who decides events, so nothing of it may reach the picture or the score.
  Tell(Berta, record, {1, 3, 1001, -9000, 0, 1, 0, 500});
  EXPECT_EQ(Picture().seats[0]->health, 100);
  EXPECT_EQ(Picture().seats[0]->state.place, Vec3(0));
  EXPECT_EQ(fight.Score(1), 0);
  // ShareRobots returns whether anything changed hands. With Anna offline, Berta becomes driver
  // and decider, and she has to stay decider after Anna is back and heard again.
  fight.SetOnline(Anna, false);
  EXPECT_TRUE(fight.ShareRobots()) << "her robots go to the next one";
  EXPECT_EQ(fight.Drivers(), "1002:-5");
  fight.SetOnline(Anna, true);
  fight.Take(Anna, {.record = {.clock = 1}});
  fight.ShareRobots();
  EXPECT_EQ(fight.Decider(), Berta) << "Anna doesn't know what happened meanwhile";
}

// Nobody gets tens of thousands of messages at once when he comes late.
TEST_F(ServedFightTest, ALongFightsInkIsToldInFewMessages) {
  constexpr int Messages = 30000;
  InkMessage ink;
  ink.stamps.resize(6);
  for (int i = 0; i < Messages; ++i) {
    ink.moment = static_cast<uint32_t>(i);
    const Bytes bytes = InFightMessages::Write(ink);
    ByteWriter packet;
    // A packet is the sender's id, the number of messages, then a size and the bytes for each
    // message. Senders alternate, so joining messages has to cope with a new sender every time.
    packet.I32(i % 2 ? Anna : Robot);
    packet.I16(1);
    packet.I16(static_cast<int16_t>(bytes.size()));
    packet.Raw(bytes);
    GameObject told;
    fight.Keep(told.Put("m", packet.bytes));
    // This one announces messages but ends before the first of them. Keep has to drop it without
    // harming the packets joined before and after it.
    fight.Keep(told.Put("m", Bytes{0, 0, 0, 1, 0, 9, 0, 7}));  // malformed
  }
  const std::vector<GameObject::Ptr> all = fight.KeptSince(-1);
  // Fewer than 500 for 30000 means that more than 60 messages share a packet on average.
  EXPECT_LT(all.size(), 500U);
  // The moments run from 0 to 29999 without repeats, so the size of the set tells whether one was
  // lost.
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
  // Five robots for three people make 2, 2 and 1. They are shared as soon as the fight is made,
  // before anybody is online.
  EXPECT_EQ(fight.Drivers(), "1001:-5,-7#1002:-4,-8#1003:-6");
  for (const int role : {Anna, Berta}) {
    fight.SetOnline(role, true);
    fight.Take(role, {.record = {.clock = 1}});
  }
  // Only the robot of the absent Clara moves. Those of Anna and Berta stay where they are, and a
  // second call finds nothing to change.
  EXPECT_TRUE(fight.ShareRobots());
  EXPECT_EQ(fight.Drivers(), "1001:-5,-7#1002:-4,-6,-8") << "Clara never came";
  EXPECT_FALSE(fight.ShareRobots());
  // Anna is still marked online but sends nothing for 50 steps. Silence alone is enough to lose
  // her robots.
  for (int tick = 0; tick < 50; ++tick) {
    fight.Step();
    fight.Take(Berta, {.record = {.clock = static_cast<int16_t>(2 + tick)}});
  }
  EXPECT_TRUE(fight.ShareRobots());
  EXPECT_EQ(fight.Drivers(), "1002:-4,-5,-6,-7,-8") << "Anna isn't heard any more";
}

// Fights with random weapons and brawls tell the dead what comes next; some brawls end with a number of kills.
TEST(ServedFightOf, TheDeadLearnWhatComesNext) {
  constexpr int RandomWeapons = 2, BrawlForKills = 4;
  for (const int style : {RandomWeapons, BrawlForKills}) {
    ServedFight fight(12, style, Anna, {{Anna, 1}, {Berta, 2}});
    for (const int role : {Anna, Berta}) fight.SetOnline(role, true);
    fight.SetPads(Berta, 1);
    fight.SetPads(Anna, 3);
    int16_t clock = 0;
    // Berta stands in her seat, Anna takes her whole health with one hit, and the picture is taken
    // while she is dead. In the 75 steps after that Berta keeps being heard, so she is alive again
    // for the next call. The clock doubles as the event's number: it grows by 76 a call, so no hit
    // looks like a repeat.
    const auto die = [&] {
      fight.Take(Berta, {.record = {.clock = ++clock, .seats = {std::nullopt, ToldStand()}}, .weapons = {0, 14001}});
      fight.Take(Anna, {.record = {.clock = clock}, .first = clock, .events = {2, 1, 1001, -10000}});
      const DownRecord picture = *DownRecord::Read(*fight.Picture(), style == RandomWeapons, style == BrawlForKills);
      for (int tick = 0; tick < 75; ++tick) {
        fight.Take(Berta, {.record = {.clock = ++clock}});
        fight.Step();
      }
      return *picture.seats[1];
    };
    const ToldFighter first = die(), second = die();
    if (style == RandomWeapons) {
      EXPECT_EQ(first.nextWeapon, 14001);
      EXPECT_EQ(fight.Remember(Anna).weapons, "1002,14001");
      continue;
    }
    EXPECT_EQ(std::pair(first.relivePad, second.relivePad), std::pair(1, 2));
    // Two deaths have happened already, hence the start at 2. The fight must still be running
    // before each further kill and be over after the last.
    for (int more = 2; more < FightRules::Of(FightStyle::目标击败).kills; ++more) {
      EXPECT_FALSE(fight.IsOver());
      die();
    }
    EXPECT_TRUE(fight.IsOver());
    EXPECT_TRUE(fight.HasWon(Anna) && !fight.HasWon(Berta));
  }
}

TEST(ServedFightOf, SixteenOnAnIsland) {
  std::vector<host::Seat> seats{{Anna, 1}};
  for (int loc = 2; loc <= UpRecord::MostSeats; ++loc) seats.push_back({-loc, loc});
  ServedFight fight(12, static_cast<int>(FightStyle::大逃杀), Anna, seats);
  fight.SetOnline(Anna, true);
  // The number of places isn't found in the bytes by the readers: both Read calls are given it,
  // and it has to be the same as the writer's. The last seat is a robot's, which Anna may tell
  // about as the only person here.
  UpRecord record{.places = fight.Places(), .clock = 1};
  record.seats.back() = Running();
  fight.Take(Anna, {.record = *ClientRecord::Read(record.ToBytes(), fight.Places())});
  const auto picture = DownRecord::Read(*fight.Picture(), false, false, fight.Places());
  ASSERT_TRUE(picture && picture->seats.back());
  EXPECT_TRUE(Near(picture->seats.back()->state.place, Running().place, 0.01f));
}

TEST(InFightMessagesTest, ComeBackAsTheyWere) {
  SkillMessage shot;
  shot.SkillID = 1001;
  shot.StartPos = {1, 2, 3};
  shot.EndPos = {-4, 5, 6.5f};
  shot.SkillMsgIdx = 1001;
  shot.SkillPargam = 1001001;  // another weapon
  Bytes bytes = InFightMessages::Write(shot);
  const auto read = std::dynamic_pointer_cast<SkillMessage>(InFightMessages::Read(bytes));
  ASSERT_TRUE(read);
  EXPECT_EQ(std::tie(read->SkillID, read->StartPos, read->EndPos, read->SkillMsgIdx, read->SkillPargam),
            std::tie(shot.SkillID, shot.StartPos, shot.EndPos, shot.SkillMsgIdx, shot.SkillPargam));
  // Writing doesn't refuse a position that is no number, reading does. `bytes` was filled before
  // this and stays a good message for the rounds below.
  shot.EndPos.y = std::numeric_limits<float>::quiet_NaN();
  EXPECT_FALSE(InFightMessages::Read(InFightMessages::Write(shot)));
  // Up to three bytes are changed at random, and the results are ignored: both readers just have
  // to return, whatever they are given.
  for (int round = 0; round < 20000; ++round) {
    Bytes broken = bytes;
    for (int i = 0; i < 3; ++i)
      broken[static_cast<size_t>(Random::Range(0, static_cast<int>(broken.size())))] =
          static_cast<uint8_t>(Random::Range(0, 256));
    InFightMessages::Read(broken);
    ClientRecord::Read(broken);
  }
}

}  // namespace
