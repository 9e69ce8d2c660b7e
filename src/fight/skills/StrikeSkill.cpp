/*
 * Carries an ultimate from its start message to its shot. DoAction locks the fighter, starts the
 * move and hands the bullet to Prepare; the move's callback then ends the skill and calls Fire. A
 * cut or a death puts the device away.
 */
#include "fight/skills/StrikeSkill.h"

#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/StrikeController.h"
#include "fight/model/AnimatorController.h"
#include "ui/EffectRecoveryManager.h"

void StrikeSkill::Tell(const std::shared_ptr<SkillMessage>& start) {
  if (pcm->PlayerInfo->IsMain()) pcm->AddSkillMsgToCache(start);
}

void StrikeSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  Tell(message);
  pcm->PlayerInfo->locks.Add(hold);
  Data.SetProperty(*pcm);
  pcm->AnimatorController->InterruptGatlingGun();
  // The mark belongs to this use of hold. If the skill was cut meanwhile, a late callback stops at
  // Over and fires nothing.
  Swing(*pcm->AnimatorController, [this, move = LifeMark(hold)] {
    if (move.Over()) return;
    DoSkillEnd();
    Fire();
  });
  Prepare(BulletInfo::GetBulletInfo(*pcm, message, Data, nullptr));
  ShowBanner();
  BaseSkill::DoAction(message);
}

void StrikeSkill::TakeDevice(Ref<SceneObject> parent, Vec3 place, Vec3 turn) {
  using Effects = EffectRecoveryManager;
  device = Effects::ShowOn(parent, Effects::GetEffectGameObject(Data.SkillEffect1, pcm->PlayerInfo->SelfTrueColor()),
                           place, turn);
}

void StrikeSkill::Cut() {
  if (Holds()) PutAway();
  BaseSkill::Cut();
}

void StrikeSkill::PlayerDie(int attacker) {
  if (!OutlivesFighter()) PutAway();
  BaseSkill::PlayerDie(attacker);
}

void StrikeSkill::PutAway() {
  // Only a device whose StrikeController still names this fighter goes back; one without a
  // controller is left alone.
  const Ref<StrikeController> strike = device ? device->Get<StrikeController>() : nullptr;
  if (strike && strike->IsOf(*pcm)) device->Get<RecoveryTime>()->WaitForRecoveryWithTime();
}
