/*
 * Turns hits on a fighter's colliders into losses. A part of the body hands the damage to the
 * fight's referee, while the shield counts down points of its own, which come back with time. Both
 * need OnInit first, as it ties them to their fighter and sets the collider's layer.
 */
#include "fight/fighter/PlayerColliderController.h"

#include "core/Debuger.h"
#include "data/CombatRows.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/Fight.h"
#include "fight/paint/QXFight.h"

static const RegisterComponent<PlayerColliderController> body;
static const RegisterComponent<ShieldColliderController> shield;

void PlayerColliderController::OnInit(PlayerControllerManager& fighter) {
  pcm = fighter;
  QXFight::SetPlayerColliderLayer(Object(), *fighter.PlayerInfo);
}

void PlayerColliderController::OnHurtOfCollider(float damage, const BasicInfo& by, Race, int) {
  PlayerInfo& info = *pcm->PlayerInfo;
  if (info.IsInvincible)
    return Debuger::Log("pcm.PlayerInfo  : {}    因为无敌，所以不受伤害  damage : {} bascinfo.attackerID : {}",
                        info.UserId, damage, by.attackerID);
  // Without a running fight there is no referee, and the hit has no effect.
  if (Fight::Now()) Fight::Now()->referee->Bite(*pcm, by.attackerID, by.killSkillID, damage);
}

void ShieldColliderController::OnInit(PlayerControllerManager& fighter, const Buff& buff) {
  pcm = fighter;
  IsShow = false;
  maxValue = CurValue = static_cast<float>(buff.BuffParam1);
  addValue = static_cast<float>(buff.BuffParam2);
  selfRace = Race::怪物;  // hurt by everybody's shots at once, as monsters are
  QXFight::SetPlayerColliderLayer(Object(), *fighter.PlayerInfo);
}

void ShieldColliderController::OnHurtOfCollider(float damage, const BasicInfo&, Race, int) {
  if (pcm->PlayerInfo->IsInvincible) return;
  hurtTime = Time::Now();
  CurValue = std::max(0.0f, CurValue - damage);
  Debuger::Log("护盾血量:{}", CurValue);
  // Scale 0 is also the mark of a broken shield, which OnFrame looks for.
  if (CurValue == 0) Object().Parent()->SetLocalScale(0);
}

void ShieldColliderController::OnFrame() {
  constexpr float Rest = 3, Back = 10;  // seconds without hits; hit points with which it comes back
  if (Time::Now() - hurtTime < Rest) return;
  CurValue = std::min(maxValue, CurValue + addValue * Time::Delta());
  const Ref<SceneObject> shield = Object().Parent();
  // With 5 points per second, a broken shield returns after 3 seconds of rest and 2 of healing,
  // provided IsShow is set.
  if (IsShow && CurValue >= Back && shield->LocalScale() == Vec3(0)) shield->SetLocalScale(1);
}
