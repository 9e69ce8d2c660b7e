/*
 * Turns a row of the skills and the two ends of a shot into a projectile in the scene. Of() hands
 * out a prepared copy of the row, StartOf() may move the start, and MonsterFire() builds the
 * bullet from both and gives it to the harm controller on the projectile. The caller gets back
 * only the time of flight.
 */
#include "modes/EnemyMachineGunSkill.h"

#include <map>

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Skill.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BaseHarmController.h"
#include "fight/monsters/MonsterCtrl.h"
#include "fight/skills/SkillMessage.h"
#include "ui/EffectRecoveryManager.h"

// Rows of the table hold the values of the fighter who used them last.
const Skill* EnemyMachineGunSkill::Of(int skillId) {
  // The copies are kept until the program ends. A map doesn't move its entries when others are
  // added, so pointers handed out earlier stay good. An unknown id isn't stored and is looked up
  // again each time.
  static std::map<int, Skill> rows;
  if (const auto known = rows.find(skillId); known != rows.end()) return &known->second;
  const Skill* const skill = Skill::GetHeroSkillByID(skillId);
  if (!skill) return nullptr;
  Skill& own = rows[skillId] = *skill;
  own.AttackDistance = own.Distance;
  own.CAttackValue = own.AttackValue;
  own.AttackWidth = own.DyeingWidth;
  own.SetDamageRange();
  own.SetBuffPool();
  return &own;
}

Vec3 GatlingGunRobotSkill::StartOf(const MonsterCtrl& owner, Vec3 target) {
  constexpr float Before = 0.01f;
  const Vec3 place = owner.Position();
  // Negative means more than 90 degrees off the front. A robot at 0 that faces +z and aims at z =
  // -5 then shoots from z = -4.99. A target on its very place gives 0 and skips the Normalise,
  // which would have no direction.
  const bool isBehind = glm::dot(target - place, owner.Object().ForwardAxis()) < 0;
  return isBehind ? target + Normalise(place - target) * Before : place;
}

float EnemyMachineGunSkill::MonsterFire(MonsterCtrl& owner, int skillId, const Shot& shot) {
  const Skill* const row = Of(skillId);
  // 0 also stands for a shot that never left, so the result doesn't tell whether there was one.
  if (!row || !GameCache::MainPlayer()) return 0;
  const auto message = std::make_shared<SkillMessage>();
  const bool isGatling = row->SkillEnum == static_cast<int>(SkillEnums::GVEGatling);
  const Vec3 from = isGatling ? GatlingGunRobotSkill::StartOf(owner, shot.to) : shot.from;
  message->StartPos = from;
  message->EndPos = shot.to;
  BulletInfo bullet = BulletInfo::GetBulletInfo(owner, message, *row);
  if (shot.colour) bullet.EffColor = *shot.colour;
  // Must follow GetBulletInfo, which returns the whole bullet. With attacker 0 the bullet keeps
  // the user and race it got there.
  if (shot.attacker) bullet.AttackUserID = shot.attacker, bullet.AttackRace = Race::人;
  // Taken after the override above, so that both effects wear the shot's colour.
  const Colour colour = bullet.EffColor.ToColor().Alpha(1);
  using Effects = EffectRecoveryManager;
  const Vec3 way = shot.to - from;
  if (row->SkillEffect1)
    Effects::ShowAt(from, Effects::GetEffectGameObject(row->SkillEffect1, colour), LookRotation(way));
  const Ref<SceneObject> projectile = Effects::GetEffectGameObject(row->SkillEffect2, colour);
  // The harm sits on the projectile; without one the shot can hit nothing, though the first effect
  // may have been shown.
  if (!projectile) return 0;
  projectile->SetActive(true);
  if (const Ref<BaseHarmController> harm = projectile->Get<BaseHarmController>()) harm->InitWithWeaponInfo(bullet);
  // 30 metres at a FlySpeed of 15 take 2 seconds. A FlySpeed of 0 isn't divided by.
  return row->FlySpeed > 0 ? glm::length(way) / row->FlySpeed : 0;
}
