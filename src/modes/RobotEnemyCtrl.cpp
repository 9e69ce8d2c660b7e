/*
 * A monster with the body, clothes and weapon of a fighter. It sets up a PlayerControllerManager
 * on its own object once, then hands both to the RobotEnemyAgent. Use turns a target into a
 * direction and a throwing distance for Fire, while FireTarget and FireSpecialTarget start the
 * skills of the fighter. Until the setup has run pcm is null, which the firing, dying and walking
 * methods allow for; Use needs it done.
 */
#include "modes/RobotEnemyCtrl.h"

#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/BaseSkill.h"
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "modes/LevelController.h"
#include "modes/robots/RobotEnemyAgent.h"
#include "ui/CharacterModel.h"

static const RegisterComponent<RobotEnemyCtrl> registered;

// In a level not before that has begun: until then it may be a model for others.
void RobotEnemyCtrl::OnFrame() {
  // A null pcm marks that the setup is still to come, so it runs once.
  if (!pcm && (!IMode::Instance || IMode::Instance->hasBegun)) InitMonsterInfo();
  if (!Decides()) GoAsTold();
}

void RobotEnemyCtrl::InitMonsterInfo() {
  pcm = Get<PlayerControllerManager>();
  pcm->InitWithRobotEnemy(Data, UserId, sex);
  // Its brain moves it, and shots meet the monster.
  pcm->mCharactrerController->SetEnabled(false);
  for (const Ref<PlayerColliderController>& part : pcm->appendObjectController->personplayercolliders)
    part->Object().SetActive(false);
  const PlayerInfo& info = *pcm->PlayerInfo;
  CharacterLook look{.sex = sex, .worn = {}, .body = info.SelfTrueColor()};
  for (const int item : equips) look = look.With(item);
  pcm->ClothController->InitWithCharacter(look);
  pcm->EquipController->GenerateWeapon(info.weaponID, Object().Layer());
  QXFight::SetPlayerObjectLayer(Object(), info);
  // Last, because the agent is given the fighter complete with looks and weapon.
  Get<RobotEnemyAgent>()->OnInit(*this, *pcm);
}

void RobotEnemyCtrl::Use(bool grenade, std::optional<Vec3> target) {
  const BaseSkill& skill = *(grenade ? pcm->grenadeSkill : pcm->attackSkill);
  const Vec3 chest = Position() + Up;
  const Vec3 way = target ? *target - chest : Object().ForwardAxis() * skill.Data.AttackDistance;
  // A grenade flies as far as the target, within limits: with an AttackDistance of 8, a target at
  // 12 gives 8 and one at 0.4 gives 1. Plain shots pass 0.
  Fire(way, grenade ? std::clamp(glm::length(way), 1.0f, skill.Data.AttackDistance) : 0);
}

void RobotEnemyCtrl::FireTarget(Vec3 way) {
  // Here the way is a mere direction and is stretched to the full reach; a grenade's way below is
  // used at the length it has.
  if (!dead && pcm) UseSkill(*pcm->attackSkill, way * pcm->attackSkill->Data.AttackDistance);
}

void RobotEnemyCtrl::FireSpecialTarget(Vec3 way) {
  if (!dead && pcm) UseSkill(*pcm->grenadeSkill, way);
}

// It lets go of the trigger by itself.
void RobotEnemyCtrl::UseSkill(BaseSkill& skill, Vec3 way) {
  // It turns only on the ground and stays upright. A way straight up or down leaves no direction
  // to face, so it keeps its own.
  if (const Vec3 ahead(way.x, 0, way.z); ahead != Vec3(0)) Object().SetRotation(LookRotation(ahead));
  skill.UserSkillStart(Position() + Up + way);
  After(Get<RobotEnemyAgent>()->GetEnemySkillContinuteTime(skill.Data), [this] { pcm->attackSkill->UserSkillEnd(); });
}

void RobotEnemyCtrl::Die() {
  if (pcm) pcm->RemoveAction();
  MonsterCtrl::Die();
}

// Only the animation changes here; the monster is moved elsewhere.
void RobotEnemyCtrl::Walk(bool walks) const {
  if (pcm) pcm->AnimatorController->SetSpeed(Vec2(0, walks ? 1 : 0));
}
