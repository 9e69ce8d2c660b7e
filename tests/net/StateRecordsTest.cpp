// What clients of a fight and its server tell each other: each side reads what the other one writes.
#include "net/messages/StateRecords.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "fight/skills/SkillMessage.h"
#include "host/Game.h"
#include "host/ServedFight.h"
#include "net/messages/InFightMessages.h"

namespace {

constexpr int Anna = 1001, Berta = 1002, Robot = -5;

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
  ServedFight fight{12, 1, Anna, {{Anna, 1}, {Berta, 2}, {Robot, 4}}};
  int16_t clock = 0;
  void SetUp() override {
    fight.SetOnline(Anna, true);
    fight.SetOnline(Berta, true);
  }
  void Tell(int role, const UpRecord& record, std::vector<int16_t> events = {}, int first = 0) {
    fight.Take(role, {.record = *ClientRecord::Read(record.ToBytes()), .time = 1500, .first = first, .events = events});
  }
  UpRecord Next() { return {.clock = ++clock}; }
  DownRecord Picture() { return *DownRecord::Read(*fight.Picture(), false, false); }
};

TEST_F(ServedFightTest, EverybodySeesWhatEachTells) {
  UpRecord record = Next();
  record.seats[0] = Running();
  Tell(Anna, record);
  const ToldFighter seen = *Picture().seats[0];
  const FighterState told = Running();
  EXPECT_TRUE(seen.online);
  EXPECT_EQ(seen.heard, record.clock);
  EXPECT_FLOAT_EQ(static_cast<float>(seen.time), 1.5f);
  EXPECT_TRUE(Near(seen.state.place, told.place, 0.01f));
  EXPECT_TRUE(Near(seen.state.flyTo, told.flyTo, 0.01f));
  EXPECT_EQ(std::tie(seen.state.heading, seen.state.figureHeading, seen.state.moveAngle, seen.state.step),
            std::tie(told.heading, told.figureHeading, told.moveAngle, told.step));
  EXPECT_TRUE(seen.state.form == told.form && seen.state.ink == told.ink && seen.state.jump == told.jump &&
              seen.state.action == told.action);
}

// Packets get lost, come late and come twice; clients tell each event until it is confirmed.
TEST_F(ServedFightTest, EachHitCountsOnce) {
  const std::vector<int16_t> hit{2, 1, 1001, -6000}, both{2, 1, 1001, -6000, 0, 1, 0, 7};
  const UpRecord first = Next(), second = Next();
  Tell(Anna, second, both);
  Tell(Anna, second, both);
  Tell(Anna, first, hit);
  EXPECT_EQ(Picture().seats[1]->health, 40);
  EXPECT_EQ(fight.Score(1), 7);
  Tell(Anna, Next(), both);
  EXPECT_EQ(Picture().seats[1]->health, 40) << "told again, as its confirmation got lost";
  Tell(Anna, Next(), hit, 2);
  const ToldFighter dead = *Picture().seats[1];
  EXPECT_EQ(std::tie(dead.health, dead.killer, dead.killedBy), std::tuple(0, 1, 1001));
  Tell(Anna, Next(), hit, 3);
  EXPECT_EQ(fight.Results(), "1001,1,0,107;1002,0,1,0;-5,0,0,0");
  for (int tick = 0; tick < 80; ++tick) fight.Step();
  EXPECT_EQ(Picture().seats[1]->health, 100);
}

TEST_F(ServedFightTest, NobodySpeaksForOthers) {
  UpRecord record = Next();
  record.seats[0] = record.seats[3] = Running();
  Tell(Berta, record, {1, 4, 1001, -9000, 0, 1, 0, 500});
  EXPECT_EQ(Picture().seats[0]->health, 100);
  EXPECT_EQ(Picture().seats[0]->state.place, Vec3(0));
  EXPECT_EQ(fight.Score(1), 0);
  EXPECT_TRUE(fight.SetOnline(Anna, false)) << "her robots go to the next one";
  EXPECT_EQ(fight.Drivers(), "1002:-5");
}

TEST(InFightMessagesTest, ComeBackAsTheyWere) {
  SkillMessage shot;
  shot.SkillID = 1001;
  shot.StartPos = {1, 2, 3};
  shot.EndPos = {-4, 5, 6.5f};
  shot.SkillMsgIdx = 200;
  Bytes bytes = InFightMessages::Write(shot);
  const auto read = std::dynamic_pointer_cast<SkillMessage>(InFightMessages::Read(bytes));
  ASSERT_TRUE(read);
  EXPECT_EQ(std::tie(read->SkillID, read->StartPos, read->EndPos, read->SkillMsgIdx),
            std::tie(shot.SkillID, shot.StartPos, shot.EndPos, shot.SkillMsgIdx));
  shot.EndPos.y = std::numeric_limits<float>::quiet_NaN();
  EXPECT_FALSE(InFightMessages::Read(InFightMessages::Write(shot)));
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
