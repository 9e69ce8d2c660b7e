// What a fighter does, done once more by his copy on another client: weapon by weapon, it must look the same there.
#include <set>

#include "core/SettingUtil.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/physics/colliders.h"
#include "engine/scene/world.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/flow/Fight.h"
#include "fight/link/FightFrames.h"
#include "fight/link/InFightMessages.h"
#include "fight/link/LeftJoyOperating.h"
#include "fight/link/MonsterMessageManager.h"
#include "fight/link/SharedInk.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/PaintColorController.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"
#include "tests/fight/FightFixture.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/UITool.h"

namespace {

// Act and Repeat both begin this long before their time zero. What they record or replay can then
// be compared by the same clock.
constexpr double WarmUp = 1, Watched = 6;  // seconds

// Keeps what would go to the other clients.
class Recorder : public LocalReferee {
 public:
  // Keeps the messages of the player of this client and drops those of the other fighters. Nothing
  // is passed on to the base class.
  void Tell(const PlayerInfo& sender, std::shared_ptr<BaseMessage> message) override {
    if (sender.IsMain()) waiting.push_back(std::move(message));
  }
  std::vector<std::shared_ptr<BaseMessage>> waiting;
};

// The time counts from the watcher's start and is negative for what appears during the warm-up.
struct Shown {
  std::string name;
  Vec3 place;
  double time;
};

// Effects, bombs, bullets: all that comes from the pool, when it appears.
class Watcher {
 public:
  // The first look only notes what is already there, so that effects left from before aren't taken
  // for new ones.
  explicit Watcher(double start) : start(start) { Look(true); }
  // Builds the set of active objects anew each time. The pool uses objects again, so one that was
  // gone at the last look counts as a new appearance when it is back. Call it after each frame, or
  // short effects are missed.
  void Look(bool known = false) {
    std::set<const SceneObject*> now;
    for (const SceneObject* const root : World::Get().roots) Look(*root, now, known);
    active = std::move(now);
  }
  std::vector<Shown> shown;

 private:
  // Nothing below an inactive object is looked at. Below a pooled object the search goes on, so
  // effects nested in others are recorded by themselves.
  void Look(const SceneObject& object, std::set<const SceneObject*>& now, bool known) {
    if (!object.Active()) return;
    if (object.Get<RecoveryTime>()) {
      now.insert(&object);
      if (!known && !active.contains(&object)) shown.push_back({object.Name(), object.Position(), Time::Now() - start});
    }
    for (const SceneObject* const child : object.Children()) Look(*child, now, known);
  }
  // These pointers are only compared and never followed, so it doesn't matter if an object is gone
  // by the next look.
  std::set<const SceneObject*> active;
  double start;
};

// Act lets the player use a skill and records two things: the effects that appear, and for each
// frame the state and messages that would go out. Repeat feeds those to the copy and records its
// effects. Compare then pairs both lists by name, place and time. Each Repeat needs an Act before
// it, since it replays what that one left in told.
class SeenByOthers : public FightTest {
 protected:
  static constexpr int Other = 8;
  struct Telling {
    double time;  // since the start
    UpProtocolItem item;
    std::vector<Bytes> messages;
  };

  // The seats are changed before Enter, so the fight begins with a person in seat two instead of a
  // robot. The referee can only be replaced once the fight exists.
  void SetUp() override {
    FightTest::SetUp();
    RoomInfo::Seats& seats = GameCache::RoomInfo->RoomUserList;
    seats[2]->gid = Other;
    seats[2]->isRobot = false;
    seats[1]->IsRobotController = seats[3]->IsRobotController = true;
    // Messages are stamped with engine time throughout these tests, so the receiving side has to
    // read the same clock.
    LeftJoyOperating::Clock = Time::Now;
    Enter();
    StopRobots();
    Fight::Now()->referee = std::make_unique<Recorder>();
    // Where both stood at the beginning; Prepare puts them back there before each skill.
    here = Player().Position();
    there = GameCache::GetPlayerPCM(Other)->Position();
  }

  // The rotation is reset as well, since the opponents are placed by fixed offsets and have to be
  // in front of him.
  void Put(PlayerControllerManager& fighter, Vec3 place) {
    fighter.mCharactrerController->Teleport(place);
    fighter.Object().SetRotation(Quat(1, 0, 0, 0));
  }

  // What was put down before, wherever it stands.
  static void ClearAway(SceneObject& object) {
    // Stops at fighters, so what hangs on them, such as the weapon in hand, stays.
    if (object.Get<PlayerControllerManager>()) return;
    // Walks over a copy of the list, so that switching objects off can't disturb the loop.
    for (SceneObject* const child : std::vector(object.Children())) ClearAway(*child);
    if (object.Get<RecoveryTime>()) object.SetActive(false);
  }

  // Both opponents stand before who acts.
  void Prepare(PlayerControllerManager& actor, PlayerControllerManager& spectator) {
    Fight::Now()->SetLeft(100);
    for (SceneObject* const root : std::vector(World::Get().roots)) ClearAway(*root);
    Put(actor, here);
    Put(spectator, there);
    Put(*GameCache::GetPlayerPCM(-2), here + Vec3(0, 0, 6));
    Put(*GameCache::GetPlayerPCM(-4), here + Vec3(3, 0, 9));
    // Buffs that the last skill left on the opponents would change how they react to this one.
    for (const int opponent : {-2, -4}) GameCache::GetPlayerPCM(opponent)->playerBuffController->ClearAllBuffFrom();
    for (const auto& [id, fighter] : GameCache::playerDic) {
      PlayerInfo& info = *fighter->PlayerInfo;
      // So many hit points that nobody falls while a skill is watched. Ink, energy and grenade
      // charge are full, so none of them keeps a skill from starting.
      info.Hp->Max = 1e6f;
      info.Hp->SetCur(1e6f);
      info.Ink.Cur = info.Ink.Max;
      info.Energy.Cur = info.Energy.Max;
      info.BombFillAmount = 1;
    }
  }

  // Called once per frame with the time since the start. The weapon is held for two seconds, let
  // go, then tapped from 3.2 to 3.3. The other slots are used once at 0 and once at 3.2.
  static void Use(int slot, double time) {
    PlayerControllerManager& own = Player();
    const std::shared_ptr<BaseSkill> skill = own.GetSkill(slot);
    constexpr double Held = 2, Again = 3.2, Tapped = 3.3;
    // True for a single frame: the window is one frame long, less a small margin for rounding.
    // With frames at 3.2 and 3.2333 only the first one counts.
    const auto now = [time](double moment) { return time >= moment && time < moment + 1.0 / 30 - 1e-6; };
    if (slot == 1) {
      if (now(0) || now(Again)) skill->UserSkillStart();
      if ((time >= 0 && time < Held) || (time >= Again && time < Tapped)) skill->UserSkill();
      if (now(Held) || now(Tapped)) skill->UserSkillEnd();
    } else if (now(0) || now(Again)) {
      // The first throw may have used up the charge, so it is filled again before the second one.
      own.PlayerInfo->BombFillAmount = 1;
      slot == 2 ? skill->UserSkillStart() : skill->UserSkill();
    }
  }

  std::vector<Shown> Act(int slot) {
    Prepare(Player(), *GameCache::GetPlayerPCM(Other));
    // Cleared after Prepare, so messages that the preparation itself caused aren't replayed.
    told.clear();
    Recorder& recorder = static_cast<Recorder&>(*Fight::Now()->referee);
    recorder.waiting.clear();
    const double start = Time::Now() + WarmUp;
    Watcher watcher(start);
    // One second of warm-up and six of watching make about 210 frames.
    while (Time::Now() < start + Watched) {
      Use(slot, Time::Now() - start);
      RunFrames();
      watcher.Look();
      // The state is taken after the frame, together with the messages that arose in it. They are
      // turned into bytes at once, so the copy gets only what survives being written and read.
      Telling& now = told.emplace_back(Telling{Time::Now() - start, FightFrames::ItemOf(Player()), {}});
      for (const auto& message : std::exchange(recorder.waiting, {}))
        now.messages.push_back(InFightMessages::WriteCmd(*message));
    }
    return watcher.shown;
  }

  std::vector<Shown> Repeat() {
    PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
    Player().SetSkill(*Player().PlayerInfo->PWeapon);  // what he has put down is gone
    // The roles are swapped: the copy stands where the player acted, and he watches from the other
    // place.
    Prepare(copy, Player());
    const double start = Time::Now() + WarmUp;
    Watcher watcher(start);
    int frame = 0;
    for (const Telling& telling : told) {
      // States go in with every third frame, ten a second, while messages go in with the frame
      // they arose in. Both keep their recorded time, moved to the new start.
      if (frame++ % 3 == 0) copy.oLeftJoyOperating->MessageByFrameByteArray(start + telling.time, telling.item);
      for (const Bytes& bytes : telling.messages)
        if (const auto message = InFightMessages::Read(bytes))
          copy.oLeftJoyOperating->ISFMessageOne(start + telling.time, message);
      RunFrames();
      watcher.Look();
    }
    // The copy is shown with a delay, so half a second more is needed to see the last effects.
    for (int late = 0; late < 15; ++late) RunFrames(), watcher.Look();
    return watcher.shown;
  }

  // How often the original showed the effect, how often the copy did, and how many of the
  // original's found a partner near enough in place and time.
  struct Count {
    int shown = 0, seen = 0, close = 0;
  };
  // By the effect's name. What only the player himself sees doesn't count, nor do steps, nor what a mate gets who
  // stands near enough to pick something up.
  static std::map<std::string, Count> Compare(const std::vector<Shown>& original, std::vector<Shown> copied) {
    constexpr float Near = 2;
    constexpr double Late = 0.8;
    const auto isOwn = [](const Shown& effect) {
      constexpr std::string_view starts[] = {"Sniper_line", "jiao", "FullEnergy", "shuipao", "aura_", "skid_"};
      return std::ranges::any_of(starts, [&](std::string_view start) { return effect.name.starts_with(start); });
    };
    const auto nameOf = [](const Shown& effect) {
      // A hit has one name for the player it concerns and another for those who watch; here both
      // count as the same effect.
      return effect.name == "Me_Hit(Clone)" ? "Other_Hit(Clone)" : effect.name;
    };
    std::map<std::string, Count> counts;
    // Counted before the pairing. An effect that only the copy shows thus gets an entry with none
    // in the original, and the test can object to it.
    for (const Shown& effect : copied)
      if (!isOwn(effect)) ++counts[nameOf(effect)].seen;
    for (const Shown& effect : original) {
      if (isOwn(effect)) continue;
      Count& count = counts[nameOf(effect)];
      ++count.shown;
      const auto same = std::ranges::find_if(copied, [&](const Shown& other) {
        return nameOf(other) == nameOf(effect) && glm::distance(other.place, effect.place) < Near &&
               std::abs(other.time - effect.time) < Late;
      });
      if (same == copied.end()) continue;
      ++count.close;
      // Each copied effect serves one original only: if two bullets are fired and one is seen,
      // close is 1.
      copied.erase(same);
    }
    return counts;
  }

  Vec3 here{0}, there{0};
  std::vector<Telling> told;
};

TEST_F(SeenByOthers, EveryWeaponGrenadeAndSpecial) {
  // The first weapon found for a skill is kept, so a skill shared by several weapons is tried
  // once.
  std::map<int, int> skills;  // each with a weapon that has it
  for (const Item& item : GameCache::Items)
    if (static_cast<TbItemSubType1>(item.Subtype1) == TbItemSubType1::武器)
      for (const int skill : {item.SkillID1, item.SkillID2, item.SkillID3})
        if (skill) skills.emplace(skill, item.ID);
  for (const auto& [id, weapon] : skills) {
    const Skill& row = *GameCache::BaseSkills.Find(id);
    SCOPED_TRACE(Format("{} {}", id, row.Name));
    const Item& item = *Item::GetItemByID(weapon);
    // Both hands get the weapon, as the copy is to repeat the skill with the same one.
    for (const int fighter : {Own, Other}) {
      PlayerControllerManager& pcm = *GameCache::GetPlayerPCM(fighter);
      pcm.TakeInHand(item);
      pcm.PlayerInfo->PWeapon = &item;
      pcm.SetSkill(item);
    }
    RunSeconds(0.5);
    // The order differs from the item's fields: the third skill is in slot 2, the second one in
    // slot 3.
    const int slot = id == item.SkillID1 ? 1 : id == item.SkillID3 ? 2 : 3;
    // Act has to come first. Both are initialised from left to right, so it does.
    const std::vector<Shown> original = Act(slot), copied = Repeat();
    TakeLog();  // of skills that aren't built yet
    for (const auto& [name, count] : Compare(original, copied)) {
      const auto [shown, seen, close] = count;
      // Half as many again or half as few are allowed, and at least one: with 10 shown the copy
      // may have 5 to 15, with 1 it may have 0 to 2.
      EXPECT_LE(std::abs(shown - seen), std::max(1, shown / 2)) << name << ": " << shown << ", " << seen;
      // Whole numbers round down: of 10 effects 7 have to be close, of 2 just one, and a single
      // one may miss.
      EXPECT_GE(close, shown * 3 / 4) << name << " is seen elsewhere";
    }
  }
}

// Others hear of a new weapon before the last shots of the old one, or after the first ones of the new.
TEST_F(SeenByOthers, EachShotIsSeenWhateverIsInHisHandsThere) {
  PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
  // Gives the copy a first state, so the shots below meet a fighter who is already being shown.
  copy.oLeftJoyOperating->MessageByFrameByteArray(Time::Now(), UpProtocolItem{.Pos = there});
  RunSeconds(0.5);
  const int own = copy.attackSkill->Data.ID;
  // Goes from a foreign skill to his own, to another foreign one and back, so both directions of
  // the change are tried.
  for (const int skill : {5012, own, 1301, 5012}) {
    const auto shot = std::make_shared<SkillMessage>();
    shot->SkillID = skill;
    shot->StartPos = there + Up;
    shot->EndPos = here;
    copy.oLeftJoyOperating->ISFMessageOne(Time::Now(), shot);
    copy.oLeftJoyOperating->MessageByFrameByteArray(Time::Now(), UpProtocolItem{.Pos = there});
    RunSeconds(0.5);
    // After each shot the copy's weapon skill has to be the one that the message named, though
    // nobody told it of a new weapon.
    EXPECT_EQ(copy.attackSkill->Data.ID, skill);
  }
  TakeLog();
}

TEST_F(SeenByOthers, TheShotsOfSecondsDontFlyAtOnce) {
  PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
  // Hands in fifty shots that all bear the same time, then counts what appears within half a
  // second. The two seconds before let the effects of the last call go.
  const auto fly = [&](double ago) {
    RunSeconds(2);
    for (int i = 0; i < 50; ++i) {
      const auto shot = std::make_shared<SkillMessage>();
      shot->SkillID = copy.attackSkill->Data.ID;
      shot->StartPos = there + Up;
      shot->EndPos = here;
      copy.oLeftJoyOperating->ISFMessageOne(Time::Now() - ago, shot);
    }
    Watcher watcher(Time::Now());
    for (int frame = 0; frame < 15; ++frame) {
      if (frame % 3 == 0) copy.oLeftJoyOperating->MessageByFrameByteArray(Time::Now(), UpProtocolItem{.Pos = there});
      RunFrames();
      watcher.Look();
    }
    return watcher.shown.size();
  };
  // Fresh shots are shown in numbers, but of those that are four seconds old most have to be left
  // out.
  EXPECT_GT(fly(0), 20U);
  EXPECT_LT(fly(4), 10U);  // the last one at most
  TakeLog();
}

// Who comes back gets it in one frame, and what happens just then still counts.
TEST_F(SeenByOthers, TheInkOfALongFightMayComeAtOnce) {
  constexpr int Messages = 4000;
  PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
  const TextureController& floor = *PaintColorController::Instance->Pictures()[0];
  const int width = floor.GetWidth();
  // Each message paints one pixel of its own, row by row: with i equal to the width it is the
  // first of the second row. A lost message therefore shows as exactly one missing pixel.
  for (int i = 0; i < Messages; ++i) {
    const auto ink = std::make_shared<InkMessage>();
    ink->moment = static_cast<uint32_t>(i + 1);
    ink->stamps.push_back({.indexX = static_cast<int16_t>(i % width), .indexY = static_cast<int16_t>(i / width)});
    copy.oLeftJoyOperating->ISFMessageOne(i * 0.05, ink);
  }
  // Comes last, at 200 seconds, behind all the ink. If the backlog held it up, the check of
  // IsCanBeSee below would fail.
  copy.oLeftJoyOperating->ISFMessageOne(Messages * 0.05, std::make_shared<SeenMessage>());
  copy.oLeftJoyOperating->MessageByFrameByteArray(Messages * 0.05, UpProtocolItem{.Pos = there});
  RunSeconds(0.5);
  int missing = 0;
  // Adds one for each pixel that doesn't have the painter's colour.
  for (int i = 0; i < Messages; ++i)
    missing += !QxColor::isEsqualBetween(floor.GetPiexl(i % width, i / width), copy.PlayerInfo->SelfPaintColor);
  EXPECT_EQ(missing, 0) << "of " << Messages;
  EXPECT_TRUE(copy.appendObjectController->IsCanBeSee);
  TakeLog();
}

TEST_F(SeenByOthers, InkThatNobodyTellsOfIsPaintedHere) {
  PlayerInfo& painter = *GameCache::GetPlayerPCM(Other)->PlayerInfo;
  // Drops ink from above, waits, then looks straight down at the same spot: true if the ground
  // there now has the painter's colour.
  const auto paints = [&](Vec3 place) {
    LibsDyeInk::DyeInk(painter, "Brush_1", place + Up * 2.0f, 4);
    RunSeconds(0.5);
    Vec3 point;
    return painter.CheckSpecifiedPositionisSelfColor(place + Up, -Up, 3, point);
  };
  EXPECT_FALSE(paints(here + Vec3(1000, 0, 0))) << "no ground there";
  // The miss above must not start the waiting time. Though four seconds pass, the next ink is
  // still held back, and only after that one has landed and three more have gone by is it painted
  // here.
  RunSeconds(4);
  EXPECT_FALSE(paints(here + Vec3(4, 0, 12))) << "his client may tell yet: nothing landed before";
  RunSeconds(3);
  EXPECT_TRUE(paints(here + Vec3(4, 0, 12)));
  // Even an empty message shows that his client does tell of ink, so painting here stops again.
  // The place below is a new one, because the other already has his colour.
  SharedInk::Take(InkMessage(), painter);
  EXPECT_FALSE(paints(here + Vec3(-4, 0, 12))) << "it does";
  TakeLog();
}

TEST_F(SeenByOthers, WhoIsDetectedIsOutlinedUntilHeFalls) {
  Player().SendCanBeSeeToOther();
  Recorder& recorder = static_cast<Recorder&>(*Fight::Now()->referee);
  // The test goes on with this very message, so there has to be exactly one.
  ASSERT_EQ(recorder.waiting.size(), 1U);
  PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
  copy.oLeftJoyOperating->MessageByFrameByteArray(Time::Now(), UpProtocolItem());
  // Sent through Write and Read instead of being handed over directly, so the outline also depends
  // on what the encoded form keeps.
  copy.oLeftJoyOperating->ISFMessageOne(
      Time::Now(), MonsterMessageManager::Read(*MonsterMessageManager::Write(1, *recorder.waiting[0])));
  RunSeconds(0.5);
  EXPECT_TRUE(copy.appendObjectController->IsCanBeSee);
  copy.TakeHealth(0, Own, 1001, 0, 0);
  // No frame runs in between: the outline has to go in the same call that makes him fall.
  EXPECT_FALSE(copy.appendObjectController->IsCanBeSee);
  TakeLog();
}

TEST_F(SeenByOthers, AWeaponThatIsChargedFollowsItsAim) {
  // Takes the first weapon of this kind in the table, whichever that is.
  const auto sniper = std::ranges::find(GameCache::Items, static_cast<int>(TbItemSubType2::狙击枪), &Item::Subtype2);
  PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
  copy.TakeInHand(*sniper);
  copy.PlayerInfo->PWeapon = &*sniper;
  copy.SetSkill(*sniper);
  RunSeconds(0.5);
  const auto charged = std::make_shared<SkillMessage>();
  charged->SkillID = sniper->SkillID1;
  copy.oLeftJoyOperating->ISFMessageOne(Time::Now(), charged);
  // Tells the same aim for twenty frames, each time with the state of charging, and returns the
  // angle that the copy's body has reached.
  const auto aimAt = [&](int pitch) {
    for (int frame = 0; frame < 20; ++frame) {
      copy.oLeftJoyOperating->MessageByFrameByteArray(
          Time::Now(), {.Pos = there,
                        .PState = UpProtocolItem::StateOf(SkillState::开始, SkyType::地面),
                        .MsgSEnum = static_cast<uint8_t>(SkillEnums::XunLi),
                        .AttackAngleY = static_cast<uint8_t>(UpProtocolItem::FlatAim + pitch)});
      RunFrames();
    }
    const float turned = copy.AnimatorController->animationEventController->targetTransform->LocalEuler().x;
    // The engine's angle grows downwards and may come as 0 to 360. An upward aim of 40 can read
    // 320, which becomes -40 here and then 40.
    return -std::remainder(turned, 360.0f);
  };
  EXPECT_NEAR(aimAt(40), 40, 2);
  EXPECT_NEAR(aimAt(-20), -20, 2);
  // Inside the machine another part does the aiming, so the barrel's own direction is measured:
  // its height as a sine gives the angle.
  ASSERT_TRUE(JiJiaControl::JiJiaCall(copy, JiJiaType::守护者));
  aimAt(30);
  const Vec3 barrel = copy.appendObjectController->jijiaControll->Bone_xuanzhuang1->ForwardAxis();
  EXPECT_NEAR(glm::degrees(std::asin(barrel.y)), 30, 2);

  Player().TakeInHand(*sniper);
  Player().PlayerInfo->PWeapon = &*sniper;
  Player().SetSkill(*sniper);
  RunSeconds(0.5);
  // Now the sending side: the player's own state has to say that he is charging, and has to stop
  // saying so once he dives.
  Player().attackSkill->UserSkillStart();
  RunFrames(5);
  const UpProtocolItem aims = FightFrames::ItemOf(Player());
  EXPECT_TRUE(aims.Action() == SkillState::开始 && aims.MsgSEnum == static_cast<int>(SkillEnums::XunLi));
  Player().AddChangeModeMsgToCache();
  RunFrames(2);
  EXPECT_EQ(FightFrames::ItemOf(Player()).Action(), SkillState::None) << "he dived";
  TakeLog();
}

TEST_F(SeenByOthers, WhatBuffsMakeOfAFighterEndsWithThem) {
  constexpr int MoreHitPoints = 11008, Invincible = 11026;
  PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
  PlayerBuffController& buffs = *copy.playerBuffController;
  Put(copy, Vec3(0, 3, 0));  // out of the base
  RunSeconds(0.5);
  // Kept to compare with: the buff makes it 1.3 times as much, and removing it has to restore
  // exactly this value.
  const float most = copy.PlayerInfo->Hp->Max;
  buffs.AddBuffFromNet(MoreHitPoints, BuffType::生命上限值, 1);
  EXPECT_NEAR(copy.PlayerInfo->Hp->Max, most * 1.3f, 0.1f) << "a hit takes less of all";
  buffs.RemoveBuffFromeNet(0, BuffType::生命上限值, 1);
  EXPECT_EQ(copy.PlayerInfo->Hp->Max, most);
  buffs.AddBuffFromNet(Invincible, BuffType::无敌, 1);
  // The same buff twice, told apart by its last number. Taking away number 1 must leave number 2
  // at work.
  buffs.AddBuffFromNet(Invincible, BuffType::无敌, 2);
  buffs.RemoveBuffFromeNet(0, BuffType::无敌, 1);
  EXPECT_TRUE(copy.PlayerInfo->IsInvincible) << "one is left";
  buffs.ClearAllBuffFromeNet();
  EXPECT_FALSE(copy.PlayerInfo->IsInvincible);
  TakeLog();
}

TEST_F(SeenByOthers, AnInkFishLiesOnTheWallThatItClimbs) {
  Hit wall;
  // Looks around in steps of 15 degrees, from above the ground, until it meets something almost
  // upright: a normal with less than 0.1 of height leans by under 6 degrees.
  for (int turn = 0; turn < 360 && !wall; turn += 15)
    if (const Hit hit = Physics::Ray(here + Up * 1.5f, AngleAxis(static_cast<float>(turn), Up) * Vec3(0, 0, 1), 60,
                                     SettingUtil::floorRayLayer);
        hit && std::abs(hit.normal.y) < 0.1f)
      wall = hit;
  ASSERT_TRUE(wall);
  PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
  const double start = Time::Now();
  // Moves him up along the wall by one unit a second, from half below the point that was hit to
  // one and a half above it, a little off the surface. A state goes out every three frames.
  while (Time::Now() < start + 2) {
    const auto passed = static_cast<float>(Time::Now() - start);
    copy.oLeftJoyOperating->MessageByFrameByteArray(
        Time::Now(), {.Pos = wall.point + wall.normal * 0.35f + Up * (passed - 0.5f),
                      .ObjAngle = UpProtocolItem::AngleOf(EulerAngles(LookRotation(-wall.normal)).y),
                      .MoveAngle = 0,
                      .PState = UpProtocolItem::StateOf(SkillState::None, SkyType::爬墙),
                      .isFish = true});
    RunFrames(3);
  }
  const SceneObject& fish = *copy.appendObjectController->cuttlefishObject;
  // Its back points away from the wall and its head upwards; a fish that lay as on the ground
  // would fail both.
  EXPECT_LT(Angle(fish.UpAxis(), wall.normal), 20);
  EXPECT_LT(Angle(fish.ForwardAxis(), Up), 20);
  TakeLog();
}

TEST_F(SeenByOthers, WhoWalksIntoThePlayerDoesntPushHimAway) {
  PlayerControllerManager& copy = *GameCache::GetPlayerPCM(Other);
  Put(Player(), here);
  Put(copy, here + Vec3(3, 0, 0));
  for (int frame = 0; frame < 90; ++frame) {
    // The copy is led from 3 on one side, straight through the player, to about 3.2 on the other.
    const Vec3 place = here + Vec3(3 - static_cast<float>(frame) * 0.07f, 0, 0);
    if (frame % 3 == 0) copy.oLeftJoyOperating->MessageByFrameByteArray(Time::Now(), {.Pos = place, .MoveAngle = 0});
    RunFrames();
    // The tiny move makes the controller deal with whatever touches it. Over 90 frames it adds up
    // to 0.09, which stays within the 0.2 allowed.
    Player().mCharactrerController->Move(Vec3(0, 0, 1e-3f));
    ASSERT_LT(glm::distance(Player().Position(), here), 0.2f) << glm::distance(copy.Position(), here);
  }
  EXPECT_GT(glm::distance(copy.Position(), here), 2) << "it went on";
  TakeLog();
}

}  // namespace
