#include "fight/skills/MachineGunSkill.h"

#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/paint/QXFightRange.h"

static const BaseSkill::Is<MachineGunSkill> registered("MachineGunSkill");

float InkSpill::getRandowValue(int messageIndex) {
  constexpr float values[] = {0.3f, 0,    0.9f, 0.7f, 0.1f,  0.5f, 0,    0.4f, 0.15f, 0.05f,
                              0.6f, 0.2f, 0.8f, 0,    0.25f, 0.3f, 0.1f, 1,    0.85f, 0.75f};
  return values[static_cast<size_t>(messageIndex) % std::size(values)];
}

void InkSpill::Leave(PlayerControllerManager& fighter, const SkillMessage& shot, float reach) {
  PlayerInfo& info = *fighter.PlayerInfo;
  const Vec3 muzzle = fighter.playerCharatorController->shootGunPos;
  const auto drip = [&](Vec3 point) {
    if (Physics::Ray(point + Up, -Up, 10, SettingUtil::floorRayLayer)) QXFightRange::DrawInkLeakage(point, info);
  };
  const float share = getRandowValue(shot.SkillMsgIdx);
  const Vec3 aside(Random::Range(-0.1f, 0.1f), 0, Random::Range(-0.1f, 0.1f));
  drip(muzzle + aside + Normalise(shot.EndPos - muzzle) * reach * share);
  if (shot.SkillMsgIdx % 2) return;
  if (fDis > reach) fDis = 1;
  drip(fighter.Position() + fighter.Object().ForwardAxis() * fDis);
  fDis += 1;
}

void MachineGunSkill::SetAction(PlayerControllerManager& fighter) {
  BaseSkill::SetAction(fighter);
  fighter.OtherUpdate.Add(bound, [this] { SetFireTime(); });
}

void MachineGunSkill::PlayerDie(int) {
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
  pcm->AnimatorController->SetIsFire(false);
}

void MachineGunSkill::UserSkill() {
  const double pause = Data.CDTime * pcm->PlayerInfo->property.GetFireSpeed();
  if (Time::Now() - pcm->AnimatorController->LastFireTime >= pause) Fire({});
}

void MachineGunSkill::Fire(std::optional<Vec3> target) {
  if (!IsCanDoSkill()) return;
  if (!IsEnoughInk(true)) return StopFire();
  ChangeToPerson();
  DoAction(Message(SkillState::开始, target));
}

void MachineGunSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  AnimatorController& body = *pcm->AnimatorController;
  body.SetLastFire();
  if (message->EndPos != Vec3(0)) pcm->RobotLookAtPos(message->EndPos);
  if (body.GetIsFire()) {
    BulletSkillFire(message);
  } else {
    spill.Begin();
    // The first one leaves when the gun is up.
    body.SetFire(true, [self = Ref(this), message] {
      if (self) self->BulletSkillFire(message);
    });
  }
  BaseSkill::DoAction(message);
}

void MachineGunSkill::BulletSkillFire(const std::shared_ptr<SkillMessage>& message) {
  if (!IsEnoughCostInk()) return;
  PlayerCharatorController& weapon = *pcm->playerCharatorController;
  if (pcm->PlayerInfo->RunsHere()) {
    Data.SetProperty(*pcm);
    if (message->EndPos == Vec3(0)) message->EndPos = pcm->GetNormalAttackPoint(Data);
    if (message->EndPos == StraightDown) message->EndPos = weapon.shootGunPos - Up;
    const Vec3 way = message->EndPos - weapon.shootGunPos;
    if (glm::length(way) > Data.AttackDistance)
      message->EndPos = weapon.shootGunPos + Normalise(way) * Data.AttackDistance;
    Report(*message);
    pcm->TempData.MachineGunMSG = message;
  }
  spill.Leave(*pcm, *message, std::max(LuodianDistance, Data.AttackDistance * 0.5f));
  weapon.FireWithInstructions(message, Data, *this);
  if (qiangkouEff)
    qiangkouEff->SetActive(true);
  else
    qiangkouEff = weapon.QiangKouEffect(Data.SkillEffect1, pcm->PlayerInfo->SelfTrueColor());
  pcm->AnimatorController->animationEventController->BeginRecoilForce(message->EndPos - weapon.shootGunPos);
}

// A burst ends a moment after its last shot.
void MachineGunSkill::SetFireTime() {
  constexpr double Lowered = 0.32;
  const AnimatorController& body = *pcm->AnimatorController;
  if (body.GetIsFire() && pcm->PlayerInfo->Form() == SelfMode::人形 && Time::Now() - body.LastFireTime > Lowered)
    StopFire();
}

void MachineGunSkill::StopFire() {
  if (!pcm->AnimatorController->GetIsFire()) return;
  pcm->SetMsgState(MsgLocation::攻击状态, 0);
  pcm->AnimatorController->SetFire(false);
}
