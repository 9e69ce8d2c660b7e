/*
 * Measures a weapon in a running fight: the harm it does to an opponent who is held in place, and
 * the ground it covers. Kinds picks the weapons to try, Begin sets up the fight, Take arms the
 * player, then Shoot or Cover runs frames while Pull works the trigger step by step and LetGo ends
 * the attack. Begin must come first, since it finds the `enemy` that both measurements move about.
 * Both refill the ink before each frame, so an empty tank doesn't slow the result.
 */
#include "tests/fight/WeaponFixture.h"

#include "core/LiveForEver.h"
#include "data/Item.h"
#include "data/Skill.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/flow/Fight.h"
#include "fight/paint/PaintColorController.h"
#include "fight/skills/BaseSkill.h"

static SkillEnums KindOf(const BaseSkill& gun) { return static_cast<SkillEnums>(gun.Data.SkillEnum); }
static BaseSkill& Gun() { return *GameCache::MainPlayer()->attackSkill; }

// The first item in table order stands for its SkillID1; later ones with the same id are passed
// over. The pointers lead into GameCache::Items, so that table must stay as it is while they are
// used.
std::vector<const Item*> WeaponTest::Kinds(bool royale) {
  std::vector<const Item*> kinds;
  for (const Item& item : GameCache::Items)
    if (item.Is(TbItemSubType1::武器) && (item.DTSlv > 0) == royale &&
        std::ranges::none_of(kinds, [&](const Item* known) { return known->SkillID1 == item.SkillID1; }))
      kinds.push_back(&item);
  return kinds;
}

void WeaponTest::Begin() {
  Enter();
  StopRobots();
  enemy = GameCache::GetPlayerPCM(-2);
  for (const int id : {-3, -4}) GameCache::GetPlayerPCM(id)->mCharactrerController->Teleport({-45, 2.2f, -10});
}

void WeaponTest::Take(const Item& weapon) {
  Player().TakeInHand(weapon);
  Player().PlayerInfo->PWeapon = &weapon;
  Player().SetSkill(weapon);
  RunSeconds(0.5);
}

// As its player would: some are held, some charged and let go, some tapped.
void WeaponTest::Pull(Trigger& trigger) const {
  BaseSkill& gun = Gun();
  const SkillEnums kind = KindOf(gun);
  const double held = Time::Now() - trigger.since;
  // `full` is how long the trigger stays down, `pause` how long it stays up. With these defaults
  // it is pressed at once and held. As `since` begins far in the past, the first press waits for
  // no pause.
  double full = 1e9, pause = 0;
  if (kind == SkillEnums::XunLi) full = gun.Data.CXuliTime + 0.05, pause = 0.1;
  // With a CXuliTime of 1 this holds for 1.1 seconds and rests for 0.55.
  if (kind == SkillEnums::GatlingGun) full = gun.Data.CXuliTime + 0.1, pause = gun.Data.CXuliTime / 2 + 0.05;
  if (kind == SkillEnums::ShakeInk || kind == SkillEnums::ChuanJiaDan) full = pause = 0.05;
  if (trigger.down && held >= full) {
    gun.UserSkillEnd();
    trigger = {false, Time::Now()};
  } else if (trigger.down) {
    gun.UserSkill();
  } else if (held >= pause) {
    gun.UserSkillStart();
    trigger = {true, Time::Now()};
  }
}

void WeaponTest::LetGo(Trigger& trigger) {
  if (trigger.down) Gun().UserSkillEnd();
  trigger = {};
  RunSeconds(1);
}

void WeaponTest::AimAt(Vec3 place) {
  constexpr int Rounds = 10;
  const Vec3 way = place - Player().Position();
  Player().Object().SetRotation(LookRotation(Vec3(way.x, 0, way.z)));
  for (int i = 0; i < Rounds; ++i) {
    RunFrames();
    const Vec3 eye = Camera::Main()->Position();
    const Vec3 look = Normalise(PlayerControllerManager::PointOfAim(Player().Position(), 10) - eye);
    // Corrects four fifths of the gap between the two height angles, so 10 degrees shrink to about
    // 2, then 0.4. The eye is read anew each round, as tilting may move it.
    LiveForEver::CameraFlow->Tilt(glm::degrees(std::asin(Normalise(place - eye).y) - std::asin(look.y)) * 0.8f);
  }
}

WeaponTest::Harm WeaponTest::Shoot(float metres, int tries) {
  constexpr float Plenty = 100000;
  constexpr double Longest = 4;
  double hurt = 0, time = 0, kill = 0;
  int kills = 0;
  HpUtil& hp = *enemy->PlayerInfo->Hp;
  PropertyUtil& ink = Player().PlayerInfo->Ink;
  for (int i = 0; i < tries; ++i) {
    Fight::Now()->SetLeft(300);
    Player().mCharactrerController->Teleport(Stand);
    enemy->mCharactrerController->Teleport(Stand + Ahead * metres);
    RunSeconds(0.3);
    // Far more than `life`, so that the opponent outlives the try and the loss is a plain
    // difference.
    hp.Max = Plenty;
    hp.SetCur(Plenty);
    // Gatlings shoot higher than one aims.
    const bool isGatling = KindOf(Gun()) == SkillEnums::Gatling || KindOf(Gun()) == SkillEnums::GatlingGun;
    AimAt(enemy->Position() + Up * (isGatling ? 0.8f : 1.0f));
    Trigger trigger;
    const double start = Time::Now();
    double lost = 0;
    while (Time::Now() - start < Longest && lost < static_cast<double>(life)) {
      ink.Cur = ink.Max;
      enemy->mCharactrerController->Teleport(Stand + Ahead * metres);
      Pull(trigger);
      RunFrames();
      lost = static_cast<double>(Plenty - hp.Cur());
    }
    // Taken before LetGo, whose extra second must not count as shooting time.
    const double took = Time::Now() - start;
    hurt += lost;
    time += took;
    if (lost >= static_cast<double>(life)) kill += took, ++kills;
    LetGo(trigger);
  }
  // A time to kill needs more than half of the tries: 3 of 5 will do, 2 of 4 give 0.
  return {hurt / time, kills * 2 > tries ? kill / kills : 0};
}

WeaponTest::Paint WeaponTest::Cover(double seconds) {
  constexpr double Fresh = 3;  // seconds after which the ground is bare again
  constexpr float Look = -16;
  PlayerInfo& info = *Player().PlayerInfo;
  PaintColorController::Instance->ResetAllColor();
  Fight::Now()->SetLeft(300);
  enemy->mCharactrerController->Teleport(Away);
  Player().mCharactrerController->Teleport(Stand);
  RunSeconds(0.3);
  LiveForEver::CameraFlow->jiaodu_y = Look;
  const bool rolls = KindOf(Gun()) == SkillEnums::ShakeInk;
  const float score = info.AddMoScroe;
  Trigger trigger;
  double used = 0, cleaned = Time::Now();
  float yaw = 0;
  const double start = Time::Now();
  while (Time::Now() - start < seconds) {
    info.Ink.Cur = info.Ink.Max;
    if (rolls) {
      // Pressed on the first round only; `down` then tells LetGo that there is something to end.
      if (!std::exchange(trigger.down, true)) Gun().UserSkillStart();
      Gun().UserSkill();
      Player().MoveIng(JoystickState::移动, {0, 100});
    } else {
      Pull(trigger);
    }
    Player().Object().SetRotation(AngleAxis(yaw += rolls ? 1.2f : 2.0f, Up));
    RunFrames();
    used += static_cast<double>(info.Ink.Max - info.Ink.Cur);
    // Ink on one's own ink earns nothing, so the ground is wiped again and again to keep the
    // points coming.
    if (Time::Now() - cleaned < Fresh) continue;
    PaintColorController::Instance->ResetAllColor();
    cleaned = Time::Now();
  }
  if (rolls) Player().MoveEnd(JoystickState::结束);
  const double took = Time::Now() - start;
  LetGo(trigger);
  // Read after LetGo, so that ink landing in its last second still counts.
  const double points = static_cast<double>(info.AddMoScroe - score);
  return {points / took, used > 0 ? points / used * static_cast<double>(info.Ink.Max) : 0};
}
