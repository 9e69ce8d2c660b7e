#include "fight/skills/ThrowSkill.h"

#include "character/EquipsController.h"
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/physics/physics.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "modes/TransportController.h"

static const BaseSkill::Is<ThrowSkill> registered("ThrowSkill");

void ThrowSkill::PlayerDie(int) { pcm->EquipController->ShowWeaponObj(true); }

bool ThrowSkill::Rested() { return Time::Now() - LastThrowTime > 1; }

void ThrowSkill::UserSkillStart() {
  if (!IsCanDoSkill() || !Rested() || !IsEnoughCostInk()) return;
  LastThrowTime = Time::Now();
  ChangeToPerson();
  DoAction(Message(SkillState::开始));
}

// Robots pay when the bomb leaves.
void ThrowSkill::UserSkillStart(Vec3 target) {
  if (!IsCanDoSkill()) return;
  ChangeToPerson();
  if (!Rested()) return;
  LastThrowTime = Time::Now();
  if (IsEnoughInk(true)) DoAction(Message(SkillState::开始, target));
}

void ThrowSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  switch (message->CSkillState) {
    case SkillState::开始:
      Throw(message);
      break;
    case SkillState::释放:
      CreateController(message);
      break;
    case SkillState::持续:
    case SkillState::结束:
      if (!throwCollider || !throwCollider->IsOf(*this)) break;
      pcm->AddSkillMsgToCache(message);
      if (message->CSkillState == SkillState::持续)
        throwCollider->DoSkillActOn(*message);
      else
        throwCollider->DoSkillActEnd();
      break;
    default:
      break;
  }
  BaseSkill::DoAction(message);
}

// Other clients only show the move: their bomb comes with the release.
void ThrowSkill::Throw(const std::shared_ptr<SkillMessage>& message) {
  const bool runsHere = pcm->PlayerInfo->RunsHere();
  std::optional<Vec3> target;
  if (message->EndPos != Vec3(0)) target = message->EndPos;
  if (target) pcm->RobotLookAtPos(*target);
  message->SkillPargam = GrenadeIsOnTransport(Hand());
  pcm->AddSkillMsgToCache(message);
  Data.SetProperty(*pcm);
  pcm->AnimatorController->SetInterruptGatlingGun(true);
  pcm->AnimatorController->ThrowGrenade([self = Ref(this), message, target, runsHere] {
    if (!self) return;
    self->pcm->AnimatorController->SetInterruptGatlingGun(false);
    if (runsHere && !self->pcm->PlayerInfo->Hp->IsDie()) self->Release(*message, target);
  });
}

void ThrowSkill::Release(const SkillMessage& start, std::optional<Vec3> target) {
  if (target && !IsEnoughCostInk()) return ShowWeapon();
  const auto release = std::make_shared<SkillMessage>(start);
  release->CSkillState = SkillState::释放;
  release->EndPos = target ? *target : pcm->GetBombAttackPoint(Data.AttackDistance);
  release->SkillPargam = GrenadeIsOnTransport(Hand());
  Number(*release);
  pcm->AddSkillMsgToCache(release);
  CreateController(release);
}

void ThrowSkill::CreateController(const std::shared_ptr<SkillMessage>& release) {
  ShowWeapon();
  release->StartPos = Hand();
  throwCollider = BaseBombController::Take(*pcm, Data);
  if (!throwCollider) return;
  throwCollider->BaseBombID = release->SkillMsgIdx;
  throwCollider->InitWithBombInfo(BulletInfo::GetBulletInfo(*pcm, release, Data, shared_from_this()), pcm->AudioSource);
}

Vec3 ThrowSkill::Hand() const { return pcm->appendObjectController->BombPosObj->Position(); }

void ThrowSkill::ShowWeapon() {
  pcm->After(0.4, [fighter = pcm] { fighter->EquipController->ShowWeaponObj(true); });
}

float ThrowSkill::GrenadeIsOnTransport(Vec3 point) {
  const Ref<TransportController> car = TransportController::Instance;
  const Hit below = car ? Physics::Ray(point + Up * 2.0f, -Up, 20, SettingUtil::LandMindRayLayer) : Hit();
  if (!below) return 1;
  const std::string& name = below.Object().Name();
  return name == "Transport_Tower_2" || name == car->Name() ? 2 : 1;
}
