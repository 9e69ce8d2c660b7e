/*
 * A press starts a charge, and letting go either fires or gives it up. Both travel as a message
 * whose CSkillState DoAction turns into Charge, Fire or a plain lowering of the weapon, and
 * EndXuliEffect clears the signs of the charge before the last two. RunsHere decides whether the
 * end point is worked out here, and IsMain whether line and crosshair take part. The animator's
 * IsXuliFire tells that a charge is under way, while aims lets Aim steer the hands. The line is a
 * component that sizes itself by the same Reach that limits the shot.
 */
#include "fight/skills/XuliSkill.h"

#include "data/GameCache.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "figures/EquipsController.h"
#include "figures/HairController.h"
#include "ui/EffectRecoveryManager.h"

static const BaseSkill::Is<XuliSkill> registered("XuliSkill");
static const RegisterComponent<XuliLineController> line;

// A charge of 0.5 gives 0.5, 0.51 gives 0.8, and 0.99 already counts as full. Line and shot both
// ask here, so the line can't promise more than the shot covers.
float XuliSkill::Reach(float charge) { return charge >= 0.99f ? 1 : charge > 0.5f ? 0.8f : 0.5f; }

void XuliSkill::SetAction(PlayerControllerManager& fighter) {
  BaseSkill::SetAction(fighter);
  fighter.OtherUpdate.Add(bound, [this] { Aim(); });
}

void XuliSkill::UserSkillStart() {
  if (!IsCanDoSkill() || !IsEnoughInk(true)) return;
  ChangeToPerson();
  DoAction(Message(SkillState::开始));
  if (GameCache::IsRobot(pcm->PlayerInfo->UserId)) return;
  pcm->AnimatorController->animationEventController->BeginIKRotation(pcm->playerCharatorController->GetFirDirction());
  aims = pcm->PlayerInfo->IsMain();
}

// Dizzy hands let go, too: nobody else would end the charge.
bool XuliSkill::MayLetGo() const {
  const Ref<PlayerBuffController> buffs = pcm->playerBuffController;
  const bool isDizzy = buffs && (buffs->isStopMove() || buffs->isDizzy()) &&
                       buffs->limitChangeMode != LimitChangeMode::LimitChangeCuttleFish;
  return IsCanDoSkill() || (isDizzy && !pcm->PlayerInfo->Hp->IsDie());
}

void XuliSkill::UserSkillEnd() {
  // Without a charge under way there is nothing to let go, as after a press that UserSkillStart
  // turned down.
  if (!pcm->AnimatorController->IsXuliFire || !MayLetGo()) return;
  if (ChangeToPerson()) return;  // the charge goes on
  // Whatever is less than full costs half.
  const float share = pcm->AnimatorController->GetXuliTimePre() < 1 ? 0.5f : 1;
  // A charge of 0.7 asks for a share of 0.5, a full one for 1. When the ink doesn't cover it, the
  // charge must still end, so 结束 goes through DoAction and no shot leaves.
  DoAction(Message(IsEnoughCostInk(false, share) ? SkillState::释放 : SkillState::结束));
}

void XuliSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  AnimatorController& body = *pcm->AnimatorController;
  if (message->CSkillState == SkillState::开始) {
    Charge(message);
  } else {
    EndXuliEffect();
    if (message->CSkillState == SkillState::释放) {
      body.SetXuliFireAndCallBack(false, 1, [&](float charged) { Fire(message, charged); });
    } else {
      body.SetXuliFireAndCallBack(false, 2);
      AddTempToSend(message, SkillState::结束);
      StopOpenMirror();
      StopIK();
    }
  }
  BaseSkill::DoAction(message);
}

void XuliSkill::Charge(const std::shared_ptr<SkillMessage>& message) {
  constexpr float RobotsPause = 2.6f;  // a robot of another client takes its time
  const PlayerInfo& info = *pcm->PlayerInfo;
  // The timers of the last shot would otherwise run out during this charge, closing the mirror and
  // stopping the hands.
  aftermath.Close();
  BeginOpenMirror();
  Data.SetProperty(*pcm);
  pcm->AnimatorController->XuliTime = Data.CXuliTime;
  // Where the fighter doesn't run, the message keeps the end point it came with.
  if (info.RunsHere()) message->EndPos = pcm->GetNormalAttackPoint(Data);
  AddTempToSend(message, SkillState::开始);
  pcm->AnimatorController->SetXuliFireAndCallBack(true, 0);
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetJJQXL();
  if (info.IsMain()) {
    ShowLine(true);
    // The crosshair may call back after the skill is gone, so the callback holds a Ref and tests
    // it.
    if (CrosshairController::Instance)
      CrosshairController::Instance->JujiBeginXuliCrossHair(Data.CXuliTime, [self = Ref(this)] {
        if (self) self->ShowFullCharge();
      });
  } else if (!info.RunsHere()) {
    // No crosshair reports the full charge of others, so a timer does. With a CXuliTime of 1 it
    // waits 1, or 2.6 for a robot.
    After(charge, Data.CXuliTime * (GameCache::IsRobot(info.UserId) ? RobotsPause : 1), [this] { ShowFullCharge(); });
  }
}

void XuliSkill::Fire(const std::shared_ptr<SkillMessage>& message, float charged) {
  PlayerCharatorController& weapon = *pcm->playerCharatorController;
  if (pcm->PlayerInfo->RunsHere()) {
    const Vec3 muzzle = weapon.shootGunPos, way = pcm->GetNormalAttackPoint(Data) - muzzle;
    // The shot ends at the target or where the charge runs out, whichever is nearer. With an
    // AttackDistance of 10 and a charge of 0.6 the limit is 8: a target 12 away is cut to 8, one 5
    // away stays at 5.
    message->EndPos = muzzle + Normalise(way) * std::min(glm::length(way), Reach(charged) * Data.AttackDistance);
    message->SkillPargam = charged;
  }
  // Comes after EndPos and SkillPargam are filled in, so that they are part of what is sent.
  AddTempToSend(message, SkillState::释放);
  weapon.FireWithInstructions(message, Data, *this);
  if (const Ref<HairController> hair = pcm->mHairController()) hair->SetJJQFire();
  After(aftermath, 0.2, [this] { StopOpenMirror(); });
  After(aftermath, 0.4, [this] {
    const std::shared_ptr<SkillMessage> sent = pcm->TempData.shot;
    // A message that has moved on to another state is left alone.
    if (sent && sent->CSkillState == SkillState::释放) sent->CSkillState = SkillState::None;
    StopIK();
  });
}

// What shows the charge

void XuliSkill::ShowFullCharge() {
  // The call may come when the charge is over or the effect is already there; a second one would
  // lose the Ref to the first.
  if (!pcm->AnimatorController->IsXuliFire || xuliEffect) return;
  xuliEffect = pcm->playerCharatorController->XuliFullEff(pcm->PlayerInfo->SelfTrueColor());
}

void XuliSkill::EndXuliEffect() {
  // Drops the timer of a charge that ended early, which would show it as full later on.
  charge.Close();
  if (pcm->PlayerInfo->IsMain()) {
    ShowLine(false);
    if (CrosshairController::Instance) CrosshairController::Instance->JujiEndXuliCrossHair();
  }
  if (xuliEffect) xuliEffect->Get<RecoveryTime>()->WaitForRecoveryWithTime();
  xuliEffect = nullptr;
}

void XuliSkill::ShowLine(bool shown) {
  // Taken when first needed, then kept and switched on and off. If Take finds none, the next
  // charge tries again.
  if (!xuLiLine && shown)
    xuLiLine = XuliLineController::Take(*pcm, pcm->EquipController->GunPoint, Data.AttackDistance);
  if (xuLiLine) xuLiLine->Object().SetActive(shown);
}

// The weapon follows the crosshair, and so does the end of the shot that the others see coming.
void XuliSkill::Aim() {
  if (!aims) return;
  const Vec3 target = pcm->GetNormalAttackPoint(Data);
  AnimationEventController& hands = *pcm->AnimatorController->animationEventController;
  if (hands.targetTransform) hands.BeginIKRotation(target - hands.targetTransform->Position());
  const std::shared_ptr<SkillMessage> sent = pcm->TempData.shot;
  // Once the message says 释放, its EndPos belongs to the shot and must no longer follow the
  // crosshair.
  if (sent && sent->CSkillState == SkillState::开始) sent->EndPos = target;
}

void XuliSkill::StopIK() {
  // With aims still set, the next Aim would begin the rotation again.
  aims = false;
  pcm->AnimatorController->animationEventController->StopIKRotation();
}

void XuliSkill::Cut() {
  BaseSkill::Cut();
  // After a shot the hands stay on the target until the 0.4 timer, so aims can be set with no
  // charge under way.
  if (aims || pcm->AnimatorController->IsXuliFire) StopIK();
  if (!pcm->AnimatorController->IsXuliFire) return;
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
  EndXuliEffect();
  pcm->AnimatorController->SetXuliFireAndCallBack(false, 2);
}

void XuliSkill::UserSkillStart(Vec3) { UserSkillStart(); }

Ref<XuliLineController> XuliLineController::Take(PlayerControllerManager& fighter, Ref<SceneObject> muzzle,
                                                 float attackDistance) {
  const Ref<SceneObject> effect =
      EffectRecoveryManager::GetEffectGameObject("Sniper_line", fighter.PlayerInfo->SelfTrueColor());
  const Ref<XuliLineController> line = effect ? effect->Get<XuliLineController>() : nullptr;
  if (!line) return nullptr;
  effect->SetParent(muzzle, Keep::Local);
  effect->SetLocalPosition(Vec3(0));
  line->pcm = fighter;
  line->attackDistance = attackDistance;
  // Run once by hand, so that the line has its size and direction before its first late frame.
  line->OnLateFrame();
  return line;
}

void XuliLineController::OnLateFrame() {
  if (!pcm) return;
  const float charge = pcm->AnimatorController->GetXuliTimePre();
  // At an attackDistance of 10, a charge of 0.3 gives a length of 5. No charge gives 0, which the
  // scale below turns into nothing to see.
  const float distance = charge > 0 ? attackDistance * XuliSkill::Reach(charge) : 0;
  Object().SetLocalScale(distance > 0 ? Vec3(1, 1, distance) : Vec3(0));
  Object().LookAt(PlayerControllerManager::PointOfAim(Position(), distance));
}
