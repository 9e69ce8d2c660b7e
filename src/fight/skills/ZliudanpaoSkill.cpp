/*
 * A press fires at once: both starts and UserSkill lead to Fire, which checks cooldown, permission
 * and ink, then sends a 释放 message and plays it through DoAction. DoAction ignores other states
 * and takes the animator into the charge and out again in one go; shell and spilled ink leave from
 * the callback of the second step. It also sets the LastFireTime that Fire reads. The hands stay
 * on the target until the lowers timer or Cut ends the rotation.
 */
#include "fight/skills/ZliudanpaoSkill.h"

#include "engine/base/clock.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "figures/HairController.h"

static const BaseSkill::Is<ZliudanpaoSkill> registered("ZliudanpaoSkill");

ZliudanpaoSkill::ZliudanpaoSkill(const Skill& row) : BaseSkill(row) {
  // Who could charge it pays half: it always leaves at once.
  if (Data.QianyaoTime > 0) Data2.CostNum /= 2;
}

void ZliudanpaoSkill::Cut() {
  BaseSkill::Cut();
  EndCharge();
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
  lowers.Stop();
  pcm->AnimatorController->animationEventController->StopIKRotation();
}

void ZliudanpaoSkill::UserSkillStart() { Fire(); }
void ZliudanpaoSkill::UserSkillStart(Vec3) { Fire(); }
void ZliudanpaoSkill::UserSkill() { Fire(); }

void ZliudanpaoSkill::Fire() {
  // LastFireTime begins far in the past, so the cooldown doesn't hold up the first shot.
  if (Time::Now() - LastFireTime < Data.CDTime || !IsCanDoSkill() || !IsEnoughInk(true)) return;
  ChangeToPerson();
  IsEnoughCostInk(true);
  Data.SetProperty(*pcm);
  const auto message = Message(SkillState::释放, WithinReach(pcm->GetZliudanpaoAttackPoint(Data)));
  AddTempToSend(message);
  PlaySkillVoice();
  DoAction(message);
  EndCharge();
}

// Patches may let it charge.
void ZliudanpaoSkill::EndCharge() const {
  if (pcm->PlayerInfo->IsMain() && CrosshairController::Instance)
    CrosshairController::Instance->ZliudanEndXuliCrossHair();
}

void ZliudanpaoSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  if (message->CSkillState != SkillState::释放) return;
  // Noted here and not in Fire, so that the cooldown counts from the message being played.
  LastFireTime = Time::Now();
  AnimatorController& body = *pcm->AnimatorController;
  pcm->RobotLookAtPos(message->EndPos);
  body.SetXuliFireAndCallBack(true, 0);
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetJJQXL();
  body.SetXuliFireAndCallBack(false, 1, [&](float) {
    PlayerCharatorController& weapon = *pcm->playerCharatorController;
    body.animationEventController->BeginIKRotation(message->EndPos - weapon.shootGunPos);
    weapon.FireWithInstructions(message, Data, *this);
    if (const Ref<HairController> hair = pcm->mHairController()) hair->SetLDPFire();
    spill.FireWithInkLeakage(*pcm, *message, Data, 0, Data.AttackDistance * 0.5f);
  });
  WaitToStopIK();
}

void ZliudanpaoSkill::WaitToStopIK() {
  constexpr double Lowered = 0.6;
  // Without this, a second shot 0.4 after the first would have its weapon lowered 0.2 later by the
  // first one's timer.
  lowers.Stop();
  lowers = After(bound, Lowered, [this] { pcm->AnimatorController->animationEventController->StopIKRotation(); });
}
