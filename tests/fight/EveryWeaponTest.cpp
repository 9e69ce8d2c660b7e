/*
 * Runs the skills of the weapons in the item table in one fight and checks that each has a
 * visible, audible or measurable result. TryAll walks the table and hands each skill not tried
 * before to Fire, Throw or Trigger, which first call Prepare to refill the fighter and put him
 * back at start. Effects are judged by how many instances of them are in use before and after.
 * Enter must come first, and start must be set before TryAll.
 */
#include "data/ArtResource.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/audio/audio.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

namespace {

// Fires, throws and triggers whatever weapons carry, by the player and by a robot.
class EveryWeapon : public FightTest {
 protected:
  void Enter() {
    size_t read = 0, sounds = 0;
    // The requests only count themselves here; the wait begins after the loop, when sounds has its
    // final value. Fire needs the sounds, since it expects the fighter's source to play.
    for (const ArtResource& row : GameCache::ArtResource)
      if (AudioName::Holds(row.ID)) ++sounds, AudioManager::GetAudio(row.ID, [&read](const auto&) { ++read; });
    ASSERT_TRUE(RunUntil([&] { return read == sounds; }));  // in real time; a fight would be over
    FightTest::Enter();
  }
  void TryAll(PlayerControllerManager& fighter, bool aimed) {
    // Weapons share skills. insert().second is false for an ID that is already in the set, so a
    // skill is run once, with the first weapon that carries it.
    std::set<int> tried;
    for (const Item& item : GameCache::Items) {
      if (static_cast<TbItemSubType1>(item.Subtype1) != TbItemSubType1::武器) continue;
      SCOPED_TRACE(item.Name);
      if (tried.insert(item.SkillID1).second) Fire(fighter, item, aimed);
      if (tried.insert(item.SkillID3).second) Throw(fighter, item, aimed);
      if (tried.insert(item.SkillID2).second) Trigger(fighter, item);
    }
    // Guards against a table that is empty or filtered away, with which the loop would pass
    // without trying anything.
    EXPECT_GT(tried.size(), 60);
  }

 private:
  // Undoes what the last skill left behind: ink, energy, grenade charge, health and place.
  // SetSkill runs in here, so callers take their references to the fighter's skills only after
  // this returns.
  void Prepare(PlayerControllerManager& fighter, const Item& item) {
    PlayerInfo& info = *fighter.PlayerInfo;
    fighter.TakeInHand(item);
    fighter.SetSkill(item);
    info.PWeapon = &item;
    info.Ink.Cur = info.Ink.Max;
    info.Energy.Cur = info.Energy.Max;
    info.BombFillAmount = 1;
    info.Hp->SetCur(info.Hp->Max);
    fighter.mCharactrerController->Teleport(start);
    RunSeconds(0.3);
  }

  // How many of its effects there are.
  static size_t Shown(const Skill& row, const PlayerInfo& info) {
    using Effects = EffectRecoveryManager;
    size_t count = 0;
    for (const int art : {row.SkillEffect1, row.SkillEffect2, row.SkillEffect3}) {
      const std::string name = art ? ArtUrl(art) : "";
      if (name.empty()) continue;
      // An effect may be kept under its plain name or under its name with the team's colour, so
      // both keys are counted.
      count += Effects::InUse(Effects::KeyOf(name)).size() +
               Effects::InUse(Effects::KeyOf(name, info.SelfTrueColor())).size();
    }
    return count;
  }
  // Counts in frames of a thirtieth of a second: 3 seconds are at most 90 frames. The condition is
  // asked before each frame and once more at the end, so a success in the last frame still counts.
  bool Within(double seconds, const std::function<bool()>& condition) {
    for (int frame = 0; frame < 30 * seconds && !condition(); ++frame) RunFrames();
    return condition();
  }
  // Something new of it is seen soon, and the fighter is free afterwards.
  void Expect(const PlayerControllerManager& fighter, const Skill& row, size_t before) {
    constexpr double Latest = 3, Longest = 8;
    const PlayerInfo& info = *fighter.PlayerInfo;
    EXPECT_TRUE(Within(Latest,
                       [&] {
                         const size_t now = Shown(row, info);
                         // Older effects may run out while this waits, so the baseline sinks with
                         // them. With two at first, then none, then one new, the baseline has
                         // become 0 and the 1 counts as new, though it is less than 2.
                         before = std::min(before, now);
                         return now > before;
                       }))
        << row.ID << row.Name;
    EXPECT_TRUE(Within(Longest, [&] { return !info.IsCloudNotDoAct() && info.IsCanMove(); })) << row.ID << row.Name;
  }

  void Fire(PlayerControllerManager& fighter, const Item& item, bool aimed) {
    Prepare(fighter, item);
    PlayerInfo& info = *fighter.PlayerInfo;
    BaseSkill& gun = *fighter.attackSkill;
    aimed ? gun.UserSkillStart(fighter.Position() + fighter.Object().ForwardAxis() * 6.0f) : gun.UserSkillStart();
    // A roller that stands costs nothing; a short press flings its ink.
    const int held = static_cast<SkillEnums>(gun.Data.SkillEnum) == SkillEnums::ShakeInk ? 2 : 60;
    float least = info.Ink.Max;
    bool heard = false;
    // Goes on for a second after the release: a roller is let go at frame 2 and watched until
    // frame 31, since its ink leaves only then.
    for (int frame = 0; frame < held + 30; ++frame) {
      // The player's gun is driven each frame, as by a held button. The aimed one is only started
      // with a point 6 m ahead and ended later.
      if (frame < held && !aimed) gun.UserSkill();
      if (frame == held) gun.UserSkillEnd();
      RunFrames();
      // Keeps the lowest value, because ink may have been refilled by the time the loop ends.
      least = std::min(least, info.Ink.Cur);
      heard = heard || fighter.AudioSource->Playing();
    }
    EXPECT_TRUE(heard) << gun.Data.ID << gun.Data.Name;
    EXPECT_LT(least, info.Ink.Max) << gun.Data.ID << gun.Data.Name;
  }
  void Throw(PlayerControllerManager& fighter, const Item& item, bool aimed) {
    Prepare(fighter, item);
    BaseSkill& grenade = *fighter.grenadeSkill;
    const size_t before = Shown(grenade.Data, *fighter.PlayerInfo);
    aimed ? grenade.UserSkillStart(fighter.Position() + fighter.Object().ForwardAxis() * 6.0f)
          : grenade.UserSkillStart();
    Expect(fighter, grenade.Data, before);
    EXPECT_LT(fighter.PlayerInfo->BombFillAmount, 1) << grenade.Data.ID;
  }
  void Trigger(PlayerControllerManager& fighter, const Item& item) {
    Prepare(fighter, item);
    BaseSkill& special = *fighter.activeSkill;
    const size_t before = Shown(special.Data, *fighter.PlayerInfo);
    special.UserSkill();
    // Skills without a second or third effect have nothing that must be seen, so they are judged
    // by time and energy alone.
    if (special.Data.SkillEffect2 || special.Data.SkillEffect3) Expect(fighter, special.Data, before);
    RunSeconds(0.5);
    const PlayerInfo& info = *fighter.PlayerInfo;
    // Robots have no free grenades.
    const bool works = info.IsMain() || static_cast<SkillEnums>(special.Data.SkillEnum) != SkillEnums::AlwaysGrenade;
    // Prepare filled the energy, so either the skill is still running or some energy is gone. For
    // a robot with AlwaysGrenade neither may be true.
    EXPECT_EQ(fighter.IsActiveSkillTime() || info.Energy.Cur < info.Energy.Max, works) << special.Data.ID;
  }

 public:
  // Where Prepare puts the fighter. The tests set it after Enter, as there is no fighter to ask
  // before.
  static inline Vec3 start{0};
};

TEST_F(EveryWeapon, WorksForThePlayer) {
  Enter();
  StopRobots();
  start = Player().Position();
  TryAll(Player(), false);
  TakeLog();
}

TEST_F(EveryWeapon, WorksForARobot) {
  Enter();
  StopRobots();
  // A mate of the player. StopRobots has halted his behaviour tree, so only the test uses his
  // skills.
  PlayerControllerManager& robot = *GameCache::GetPlayerPCM(-3);
  start = robot.Position();
  TryAll(robot, true);
  TakeLog();
}

}  // namespace
