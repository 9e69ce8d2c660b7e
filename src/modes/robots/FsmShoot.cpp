#include "modes/robots/FsmShoot.h"

#include "core/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "modes/robots/BehaviorTree.h"

namespace {

// How a family fires. `hold`: seconds that the button is down, 0 for the weapon's own charge; `rest`: between two
// strokes while nobody is there.
struct Rhythm {
  TbItemSubType2 family;
  bool repeats;  // pressed again and again while it is down
  float hold;
  Vec2 rest;
};
constexpr Rhythm Rhythms[] = {
    {TbItemSubType2::机枪, true, 1.5f, {0, 0}},     {TbItemSubType2::狙击枪, false, 0, {3, 6}},
    {TbItemSubType2::刷子, false, 6, {0.2f, 1}},    {TbItemSubType2::泡泡枪, true, 0.1f, {1, 3}},
    {TbItemSubType2::加特林, false, 3, {0, 0}},     {TbItemSubType2::榴弹枪, true, 0.1f, {0.5f, 2}},
    {TbItemSubType2::毛笔, false, 0.5f, {0, 0.5f}},
};

const Rhythm& RhythmOf(const PlayerInfo& info) {
  const auto family = info.PWeapon ? static_cast<TbItemSubType2>(info.PWeapon->Subtype2) : TbItemSubType2::机枪;
  const auto found = std::ranges::find(Rhythms, family, &Rhythm::family);
  return found == std::end(Rhythms) ? Rhythms[0] : *found;
}

}  // namespace

void FsmShoot::Init(BehaviorTree& robot, bool attacks) {
  brain = robot;
  isAttackEnemy = attacks;
  Enter(FsmShootStatus::Start);
}

void FsmShoot::Enter(FsmShootStatus next) {
  status = next;
  timer = Time::Now();
  const Rhythm& rhythm = RhythmOf(brain->Info());
  pause = isAttackEnemy ? 0 : Random::Range(rhythm.rest.x, rhythm.rest.y);
  burst = rhythm.hold > 0 ? rhythm.hold : brain->Fighter().attackSkill->Data.CXuliTime + 0.1f;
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
  if (second % Apart || second == std::exchange(grenadeSkillTime, second)) return false;
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀) return false;  // there they are things
  const std::shared_ptr<BaseSkill> grenade = brain->Fighter().grenadeSkill;
  return isAttackEnemy && grenade && grenade->IsEnoughInk(false) && Random::Range(0, 100) >= 31;
}

void FsmShoot::Update(Ref<PlayerControllerManager> enemy) {
  if (!brain || !brain->Fighter().attackSkill) return;
  if (RollsGrenade()) {
    OnEnd();
    Enter(FsmShootStatus::GrenadeShooting);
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
      next = Throw(enemy);
      break;
    case FsmShootStatus::GrenadeEnd:
      if (since > 1) next = FsmShootStatus::Start;
      break;
    case FsmShootStatus::End:
      OnEnd();
      next = FsmShootStatus::Start;
  }
  if (next != status) Enter(next);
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
  BaseSkill& gun = *brain->Fighter().attackSkill;
  if (first || (RhythmOf(brain->Info()).repeats && now - lastShot >= gun.Data.CDTime)) {
    lastShot = now;
    gun.UserSkillStart(GetAimSkillEndPos(enemy));
  }
  return now - timer < burst ? FsmShootStatus::Shooting : FsmShootStatus::End;
}

FsmShootStatus FsmShoot::Throw(const Ref<PlayerControllerManager>& enemy) {
  BaseSkill& grenade = *brain->Fighter().grenadeSkill;
  const Vec3 ahead = brain->Position() + brain->Object().ForwardAxis() * grenade.Data.AttackDistance + Up * 0.5f;
  grenade.UserSkillStart(enemy ? enemy->Position() + Up * 0.3f : ahead);
  return FsmShootStatus::GrenadeEnd;
}

// The worse the level, the wider it shoots; one shot in five goes anywhere.
Vec3 FsmShoot::GetAimSkillEndPos(const Ref<PlayerControllerManager>& enemy) const {
  constexpr float Anywhere = 12;
  const Skill& gun = brain->Fighter().attackSkill->Data;
  if (!enemy) return brain->Position() + brain->Object().ForwardAxis() * gun.AttackDistance + Up * 0.2f;
  const Vec3 point = enemy->Position() + Up * (enemy->PlayerInfo->Form() == SelfMode::墨鱼 ? 0.3f : 1.0f);
  const float degrees = Random::Range(0.0f, 1.0f) > 0.2f ? brain->Level().attackOffsetAngele : Anywhere;
  return point + Random::InUnitSphere() * std::tan(glm::radians(degrees)) * glm::distance(point, brain->Position());
}
