#include "fight/skills/StrikeSkill.h"

#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/StrikeController.h"
#include "fight/model/AnimatorController.h"
#include "ui/EffectRecoveryManager.h"

void StrikeSkill::UserSkill() {
  if (!IsCanDoSkill() || !IsEnoughCostInk()) return;
  ChangeToPerson();
  StartRoutine(bound, WaitIsOnGround());
}

void StrikeSkill::Tell(const std::shared_ptr<SkillMessage>& start) {
  if (pcm->PlayerInfo->IsMain()) pcm->AddSkillMsgToCache(start);
}

void StrikeSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  Tell(message);
  stands = true;
  pcm->PlayerInfo->IsCanMove = false;
  Data.SetProperty(*pcm);
  pcm->AnimatorController->InterruptGatlingGun();
  Swing(*pcm->AnimatorController, [self = Ref(this)] {
    if (!self || !self->stands) return;
    self->ShowWeaponAndCloudDo();
    self->Fire();
  });
  pcm->After(3, [self = Ref(this)] {
    if (self && self->stands) self->PutAway();  // something ended the move before it fired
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

void StrikeSkill::PlayerDie(int attacker) {
  BaseSkill::PlayerDie(attacker);
  if (stands || !OutlivesFighter()) PutAway();
}

void StrikeSkill::RemoveAction() {
  if (stands) PutAway();
  BaseSkill::RemoveAction();
}

void StrikeSkill::PutAway() {
  ShowWeaponAndCloudDo();
  const Ref<StrikeController> strike = device ? device->Get<StrikeController>() : nullptr;
  if (strike && strike->IsOf(*pcm)) device->Get<RecoveryTime>()->WaitForRecoveryWithTime();
}
