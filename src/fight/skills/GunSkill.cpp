/*
 * Turns a held button into single shots. A player's presses are timed in UserSkill and a robot's
 * go straight to Fire; both then reach DoAction, which shoots at once or raises the gun first.
 * BulletSkillFire pays, aims, queues and fires. The pause and the lowering of the gun both hang on
 * the animator's LastFireTime, so whoever stamps it moves both.
 */
#include "fight/skills/GunSkill.h"

#include "engine/base/clock.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "figures/HairController.h"

static const BaseSkill::Is<DoubleGunSkill> pistols("DoubleGunSkill");

void GunSkill::SetAction(PlayerControllerManager& fighter) {
  BaseSkill::SetAction(fighter);
  fighter.OtherUpdate.Add(bound, [this] { SetFireTime(); });
}

void GunSkill::Cut() {
  BaseSkill::Cut();
  StopFire();
}

void GunSkill::UserSkillStart() { UserSkill(); }

// What one shot comes late by its frame, the next one comes earlier.
void GunSkill::UserSkill() {
  double& last = pcm->AnimatorController->LastFireTime;
  const double now = Time::Now(), late = now - last - Pause();
  // A shot that is due but for rounding still goes: with frames of 0.016 seconds, up to 0.00016
  // early.
  if (late < -Time::Delta() * 0.01) return;
  Fire({});
  // With a pause of 0.1 after a shot at 10.0, one at 10.106 is booked as 10.1, so the next is due
  // at 10.2. A refused shot leaves no stamp, and a button that was let go gets no credit.
  if (last == now && late < Time::Delta()) last -= late;
}

void GunSkill::UserSkillStart(Vec3 target) { Fire(target); }

void GunSkill::Fire(std::optional<Vec3> target) {
  if (!IsCanDoSkill()) return;
  if (!IsEnoughInk(true)) return StopFire();
  ChangeToPerson();
  DoAction(Message(SkillState::开始, target));
}

void GunSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  AnimatorController& body = *pcm->AnimatorController;
  // Stamped before the gun is up, so the pause already runs while it rises.
  body.SetLastFire();
  // A zero EndPos means that no target was given.
  if (message->EndPos != Vec3(0)) pcm->RobotLookAtPos(message->EndPos);
  if (body.GetIsFire()) {
    BulletSkillFire(message);
  } else {
    RaiseGun();
    // The first one leaves when the gun is up.
    body.SetFire(true, [self = Ref(this), message] {
      // The skill may be gone by the time the gun is up.
      if (self) self->BulletSkillFire(message);
    });
  }
  BaseSkill::DoAction(message);
}

double GunSkill::Pause() const { return Data.CDTime * pcm->PlayerInfo->property.GetFireSpeed(); }
Vec3 GunSkill::Aim() const { return pcm->GetNormalAttackPoint(Data); }

void GunSkill::BulletSkillFire(const std::shared_ptr<SkillMessage>& message) {
  // Before the cost is checked, so a shot without ink starts the pause too.
  if (!RestsFromPress()) pcm->AnimatorController->SetLastFire();
  if (!IsEnoughCostInk()) return;
  if (pcm->PlayerInfo->RunsHere()) {
    Data.SetProperty(*pcm);
    message->EndPos = WithinReach(message->EndPos == Vec3(0) ? Aim() : message->EndPos);
    AddTempToSend(message);
  }
  pcm->playerCharatorController->FireWithInstructions(message, Data, *this);
  Shot(*message);
}

void GunSkill::Shot(const SkillMessage& message) {
  pcm->AnimatorController->animationEventController->BeginRecoilForce(message.EndPos -
                                                                      pcm->playerCharatorController->shootGunPos);
}

// A burst ends a moment after its last shot.
void GunSkill::SetFireTime() {
  constexpr double Lowered = 0.32;
  const AnimatorController& body = *pcm->AnimatorController;
  // Any kind whose pause is longer than this lowers its gun between shots.
  if (body.GetIsFire() && pcm->PlayerInfo->Form() == SelfMode::人形 && Time::Now() - body.LastFireTime > Lowered)
    StopFire();
}

void GunSkill::StopFire() {
  if (!pcm->AnimatorController->GetIsFire()) return;
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
  pcm->AnimatorController->SetFire(false);
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetGunFire(false);
}
