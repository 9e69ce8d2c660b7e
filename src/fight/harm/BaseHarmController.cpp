/*
 * Settles what one contact or one blast does to fighters, mechs and monsters. HitOther starts from
 * a touched collider: a receiver may take the hurt directly, otherwise the victim is looked up and
 * must pass the checks for death, side and invincibility. HurtAll starts from the lists of players
 * and monsters instead and asks a callback for the harm at each place. For hits between fighters,
 * both let only the client that runs the attacker send the hit message, while others just note the
 * attacker's ID on the victim.
 */
#include "fight/harm/BaseHarmController.h"

#include "core/LiveForEver.h"
#include "core/SettingUtil.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/monsters/MonstersManager.h"

namespace {

constexpr int NoSeat = 255;

// The fighter whose body or mech was touched.
Ref<PlayerControllerManager> VictimOf(const Collider& touched, const Ref<BaseOnHurtController>& receiver) {
  // Without a receiver the touched object may still be part of a mech, whose pcm then counts as
  // the victim. A receiver that is not a PlayerColliderController gives null.
  if (!receiver) {
    const Ref<JiJiaControl> mech = touched.Object().GetAbove<JiJiaControl>();
    return mech ? mech->pcm : nullptr;
  }
  const auto* const body = dynamic_cast<const PlayerColliderController*>(receiver.Get());
  return body ? body->pcm : nullptr;
}

// Team numbers count only in the 大逃杀 style. In other styles, or when either fighter lacks its
// ORoomUserInfo, the answer is false and HitOther goes on with the hit.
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
  // Depends on the layer alone and runs before the checks below, so a target that ends up unhurt
  // can show the mark too.
  if (CrosshairController::Instance && own && own == attacker && (Layer(touched.Object().Layer()) & marked))
    CrosshairController::Instance->ShowHitState();

  const Ref<BaseOnHurtController> receiver = touched.Object().Get<BaseOnHurtController>();
  const int skill = attack.SkillInfo ? attack.SkillInfo->ID : 0;
  // A monster's attack goes straight to the receiver, whatever its race. A fighter's does so only
  // if the receiver is not of race 人; hits between fighters go on below.
  if (receiver && (attack.AttackRace == Race::怪物 || (attacker && receiver->selfRace != Race::人)))
    return receiver->OnHurtOfCollider(value, {attack.AttackUserID, skill}, attack.AttackRace,
                                      attack.AttackRace == Race::怪物 ? attack.attackUserRoomLoc : NoSeat);

  const Ref<PlayerControllerManager> victim = VictimOf(touched, receiver);
  if (!attacker || !victim || victim == attacker || victim->PlayerInfo->Hp->IsDie() ||
      SameSide(*attacker->PlayerInfo, *victim->PlayerInfo))
    return;
  // The last argument runs from one metre above the victim's position to the hit point: a hit 1.5
  // above that position gives 0.5 upwards. This comes before the invincibility test, so it happens
  // for invincible victims as well.
  if (LiveForEver::CameraFlow)
    LiveForEver::CameraFlow->OnShakeCamera(*attacker, *victim, point, point - victim->Position() - Up);
  if (victim->PlayerInfo->IsInvincible) return;
  // What it costs comes from the server, but not who it was.
  if (!attacker->PlayerInfo->RunsHere()) return victim->PlayerInfo->SetAttackID(attack.AttackUserID);
  if (value > 0) attacker->SendHitOfPlayerMessage(*victim, value, point, skill, attack.SkillMsgIdx);
}

void BaseHarmController::HurtAll(PlayerControllerManager& attacker, int skill, int messageIndex,
                                 const std::function<float(Vec3 place)>& harmAt) {
  const PlayerInfo& own = *attacker.PlayerInfo;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter) continue;
    PlayerInfo& victim = *fighter->PlayerInfo;
    // Sides are told apart by Group here, not by team number as in HitOther.
    if (victim.Hp->IsDie() || victim.Group == own.Group || victim.IsInvincible) continue;
    const Vec3 place = fighter->Position();
    const float harm = harmAt(place);
    if (harm <= 0) continue;
    if (own.RunsHere())
      attacker.SendHitOfPlayerMessage(*fighter, harm, place, skill, messageIndex);
    else
      victim.SetAttackID(own.UserId);  // what it costs comes from the server, as with HitOther
  }
  // Monsters have no counterpart to SetAttackID here, so clients that do not run the attacker
  // leave them alone.
  if (!own.RunsHere()) return;
  for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets()) {
    const float harm = harmAt(monster->Position());
    if (harm <= 0) continue;
    monster->BeHitWithBasicInfo(*attacker.PlayerInfo);
    // Hurt takes a signed change: a harm of 30 goes in as -30.
    monster->Hurt(-harm);
  }
}
