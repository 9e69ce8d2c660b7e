/*
 * Works a robot's weapon as a small state machine: it waits in Start, fires in Shooting, releases
 * in End and begins again, while a lucky roll breaks in with a grenade. Update runs one state a
 * tick and hands the state that Shoot or Throw returns to ChangeFsm, which stamps the timer and
 * draws new random lengths. InitShootFsm must come first, because Update does nothing without a
 * brain. Both timer and lastShot are readings of Time::Now, so comparing them tells whether this
 * state has fired yet.
 */
#include "modes/robots/FsmShoot.h"

#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/BehaviorTree.h"
#include "modes/robots/CoordinateCalculation.h"

using Chance = CoordinateCalculation;

namespace {

// How a family fires. `hold`: seconds that the button is down, 0 for the weapon's own charge; `rest`: between two
// strokes while nobody is there.
struct Rhythm {
  TbItemSubType2 family;
  Vec2 hold, rest;
};
// Being above zero, it counts as a hold and not as a charge in ChangeFsm, and it is so long that
// the burst test in Shoot does not end the fire.
constexpr float Endless = std::numeric_limits<float>::max();
constexpr Rhythm Rhythms[] = {
    {TbItemSubType2::机枪, {Endless, Endless}, {0, 0}},
    {TbItemSubType2::狙击枪, {0, 0}, {3, 6}},
    {TbItemSubType2::刷子, {15, 20}, {3, 6}},
    {TbItemSubType2::泡泡枪, {0.1f, 0.1f}, {1, 3}},
    {TbItemSubType2::加特林, {Endless, Endless}, {0, 0}},
    {TbItemSubType2::榴弹枪, {0.1f, 0.1f}, {0, 0}},
    {TbItemSubType2::毛笔, {0.5f, 0.5f}, {0, 0}},
};

// Without a weapon, or with a family that the table lacks, the answer is the first row. Machine
// guns must therefore stay first, and Shoot treats such a robot as one of them.
const Rhythm& RhythmOf(const PlayerInfo& info) {
  const auto family = info.PWeapon ? static_cast<TbItemSubType2>(info.PWeapon->Subtype2) : TbItemSubType2::机枪;
  const auto found = std::ranges::find(Rhythms, family, &Rhythm::family);
  return found == std::end(Rhythms) ? Rhythms[0] : *found;
}

}  // namespace

void FsmShoot::InitShootFsm(BehaviorTree& robot, bool attacks) {
  brain = robot;
  // ChangeFsm reads both this and the brain, so they are set before it runs.
  isAttackEnemy = attacks;
  ChangeFsm(FsmShootStatus::Start);
}

void FsmShoot::ChangeFsm(FsmShootStatus next) {
  status = next;
  timer = Time::Now();
  const Rhythm& rhythm = RhythmOf(brain->Info());
  pause = isAttackEnemy ? 0 : Random::Range(rhythm.rest.x, rhythm.rest.y);
  // A hold of 0 means the weapon's charge time and a margin: CXuliTime 1.5 gives 1.6 seconds. That
  // case needs attackSkill to be there already.
  burst = rhythm.hold.y > 0 ? Random::Range(rhythm.hold.x, rhythm.hold.y)
                            : brain->Fighter().attackSkill->Data.CXuliTime + 0.1f;
  constexpr float Dabs = 0.2f;  // so many of a brush's strokes
  if (rhythm.family == TbItemSubType2::刷子 && Chance::IsBetweenProbability(Dabs)) burst = 0.1f;
}

void FsmShoot::OnEnd() {
  if (!brain) return;
  for (const auto& skill : {brain->Fighter().attackSkill, brain->Fighter().grenadeSkill, brain->Fighter().jijiaSkill})
    if (skill) skill->UserSkillEnd();
}

// At most once in five seconds.
bool FsmShoot::RollsGrenade() {
  constexpr int Apart = 5;
  const int second = static_cast<int>(Time::Now());
  // From 10.0 to 10.9 the second is 10: the first tick stores it and goes on, the later ones find
  // it stored and stop.
  if (second % Apart || second == std::exchange(grenadeSkillTime, second)) return false;
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀) return false;  // there they are things
  const std::shared_ptr<BaseSkill> grenade = brain->Fighter().grenadeSkill;
  return grenade && grenade->IsEnoughInk(false) && Chance::IsBetweenProbability(0.69f);
}

void FsmShoot::Update(Ref<PlayerControllerManager> enemy) {
  if (!brain || !brain->Fighter().attackSkill) return;
  if (RollsGrenade()) {
    // What is held is released before the state changes; the switch below then throws in this same
    // tick.
    OnEnd();
    ChangeFsm(FsmShootStatus::GrenadeShooting);
  }
  const double since = Time::Now() - timer;
  FsmShootStatus next = status;
  switch (status) {
    case FsmShootStatus::Start:
      if (since >= pause || brain->Info().IsEnemyColor()) next = FsmShootStatus::Shooting;
      break;
    case FsmShootStatus::Shooting:
      next = Shoot(enemy);
      break;
    case FsmShootStatus::GrenadeShooting:
      next = Throw();
      break;
    case FsmShootStatus::GrenadeEnd:
      if (since <= 1) break;
      brain->Fighter().grenadeSkill->UserSkillEnd();
      next = FsmShootStatus::Start;
      break;
    case FsmShootStatus::End:
      OnEnd();
      next = FsmShootStatus::Start;
  }
  if (next != status) ChangeFsm(next);
}

FsmShootStatus FsmShoot::Shoot(const Ref<PlayerControllerManager>& enemy) {
  const double now = Time::Now();
  if (enemy) brain->Fighter().RobotLookAtPos(enemy->Position());
  const bool first = lastShot < timer;
  if (const std::shared_ptr<BaseSkill> mech = brain->Fighter().jijiaSkill) {
    constexpr double Burst = 2;
    if (first) mech->UserSkillStart(), lastShot = now;
    mech->UserSkill();
    return now - timer < Burst ? FsmShootStatus::Shooting : FsmShootStatus::End;
  }
  constexpr float Slower = 1.8f;  // than the gun could
  BaseSkill& gun = *brain->Fighter().attackSkill;
  const bool isMachineGun = RhythmOf(brain->Info()).family == TbItemSubType2::机枪;
  // A machine gun is pressed anew after each interval, with CDTime 0.1 after 0.18 seconds. The
  // later of the two times makes its first shot wait as well. Other weapons are pressed once and
  // held until End.
  if (isMachineGun ? now - std::max(lastShot, timer) > gun.Data.CDTime * Slower : first) {
    lastShot = now;
    gun.UserSkillStart(GetAimSkillEndPos(enemy));
  }
  return now - timer < burst ? FsmShootStatus::Shooting : FsmShootStatus::End;
}

FsmShootStatus FsmShoot::Throw() {
  BaseSkill& grenade = *brain->Fighter().grenadeSkill;
  grenade.UserSkillStart(brain->Position() + brain->Object().ForwardAxis() * grenade.Data.AttackDistance + Up * 1.5f);
  return FsmShootStatus::GrenadeEnd;
}

// Straight ahead. The worse the level, the more it scatters up and down; one shot in five goes anywhere.
Vec3 FsmShoot::GetAimSkillEndPos(const Ref<PlayerControllerManager>& enemy) const {
  constexpr float Least = 15, Anywhere = 30;  // degrees
  constexpr float Touching = 0.3f;
  const Vec3 ahead =
      brain->Position() + brain->Object().ForwardAxis() * brain->Fighter().attackSkill->Data.AttackDistance;
  if (!enemy) return ahead + Up;
  const float away = glm::distance(enemy->Position(), brain->Position());
  if (away <= Touching) return ahead;
  const float most = Chance::IsBetweenProbability(0.8f) ? brain->robotAttenPara.attackOffsetAngele + Least : Anywhere;
  // At 10 metres, 15 degrees move the end point by up to 2.7 up or down.
  return ahead + Up * std::tan(glm::radians(Random::Range(-most, most))) * away;
}
