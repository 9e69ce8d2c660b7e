#include "fight/harm/BaseHarmController.h"

#include "core/GameCache.h"
#include "core/SettingUtil.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

namespace {

constexpr int NoSeat = 255;

// The fighter whose body or mech was touched.
Ref<PlayerControllerManager> VictimOf(const Collider& touched, const Ref<BaseOnHurtController>& receiver) {
  if (!receiver) {
    const Ref<JiJiaControl> mech = touched.Object().GetAbove<JiJiaControl>();
    return mech ? mech->pcm : nullptr;
  }
  const auto* const body = dynamic_cast<const PlayerColliderController*>(receiver.Get());
  return body ? body->pcm : nullptr;
}

bool SameSide(const PlayerInfo& a, const PlayerInfo& b) {
  return GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 && a.ORoomUserInfo && b.ORoomUserInfo &&
         a.ORoomUserInfo->teamNumber == b.ORoomUserInfo->teamNumber;
}

}  // namespace

bool BaseHarmController::CheckHurtSelf(const Collider& touched, const Ref<PlayerControllerManager>& caster) {
  const Ref<PlayerControllerManager> victim = VictimOf(touched, touched.Object().Get<BaseOnHurtController>());
  return victim && victim == caster;
}

void BaseHarmController::HitOther(Collider& touched, const BulletInfo& attack, float value, Vec3 point) {
  if (GameCache::RoomInfo->isWatchBattleStyle) return;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer(),
                                     attacker = GameCache::GetPlayerPCM(attack.AttackUserID);
  constexpr LayerMask marked = MaskOf(SettingUtil::enemyPlayLayer, SettingUtil::boxEnemy, SettingUtil::enemyCollider,
                                      SettingUtil::neutralObjectLayer);
  if (CrosshairController::Instance && own && own == attacker && (Layer(touched.Object().Layer()) & marked))
    CrosshairController::Instance->ShowHitState();

  const Ref<BaseOnHurtController> receiver = touched.Object().Get<BaseOnHurtController>();
  const int skill = attack.SkillInfo ? attack.SkillInfo->ID : 0;
  if (receiver && (attack.AttackRace == Race::怪物 || (attacker && receiver->selfRace != Race::人)))
    return receiver->OnHurtOfCollider(value, {attack.AttackUserID, skill}, attack.AttackRace,
                                      attack.AttackRace == Race::怪物 ? attack.attackUserRoomLoc : NoSeat);

  const Ref<PlayerControllerManager> victim = VictimOf(touched, receiver);
  if (!attacker || !victim || victim == attacker || victim->PlayerInfo->Hp->IsDie() ||
      SameSide(*attacker->PlayerInfo, *victim->PlayerInfo))
    return;
  if (CameraFlowFighting::Instance)
    CameraFlowFighting::Instance->OnShakeCamera(*attacker, *victim, point, point - victim->Position() - Up);
  if (!attacker->PlayerInfo->RunsHere() || victim->PlayerInfo->IsInvincible) return;
  // Shields take the whole hit of a player; robots shoot through them.
  if (attacker->PlayerInfo->IsMain() && victim->playerBuffController &&
      victim->playerBuffController->ProcessingBuffOfDefense(*attacker, value))
    return;
  if (value > 0) attacker->SendHitOfPlayerMessage(*victim, value, point, skill, attack.SkillMsgIdx);
}
