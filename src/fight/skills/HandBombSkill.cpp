// Special bombs: the fighter stands still, takes the bomb in hand and throws it.
#include "character/EquipsController.h"
#include "engine/base/clock.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/ThrowSkill.h"

class HandBombSkill : public ThrowSkill {
 public:
  using ThrowSkill::ThrowSkill;
  void RemoveAction() override;
  void PlayerDie(int attacker) override;
  void UserSkill() override;
  void UserSkillStart() override;
  void UserSkillStart(Vec3) override {}
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  Routine WaitIsOnGround();
  void BeginAct(const std::shared_ptr<SkillMessage>& message);
  void Free();
  bool busy = false;  // stands still for it
};

static const BaseSkill::Is<HandBombSkill> fear("FearbombSkill"), ice("IceBombSkill"), ink("InkinessSkill"),
    biological("BiologicalBombSkill");

namespace {

void Swing(AnimatorController& body, SkillEnums kind, std::function<void()> thrown) {
  switch (kind) {
    case SkillEnums::FearBomb:
      return body.FearBombSkill(std::move(thrown));
    case SkillEnums::IceBomb:
      return body.IceBombSkill(std::move(thrown));
    case SkillEnums::BiologicalBomb:
      return body.BiologicalBombSkill([] {}, std::move(thrown));
    default:
      return body.InkinessSkill(std::move(thrown));
  }
}

bool IsGrenade(const Skill& row) { return row.SkillType == static_cast<int>(SkillTypes::手雷); }

}  // namespace

void HandBombSkill::UserSkillStart() {
  if (IsGrenade(Data)) UserSkill();
}

void HandBombSkill::UserSkill() {
  if (!MayThrow()) return;
  LastThrowTime = Time::Now();
  if (!IsEnoughCostInk()) return;
  ChangeToPerson();
  StartRoutine(bound, WaitIsOnGround());
}

Routine HandBombSkill::WaitIsOnGround() {
  busy = true;
  pcm->PlayerInfo->IsCloudNotDoAct = true;
  while (!pcm->IsGrounded()) co_await NextFrame();
  pcm->PlayerInfo->SetCannotDoAnything();
  DoAction(Message(SkillState::开始));
}

void HandBombSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  if (message->CSkillState != SkillState::开始) return;
  if (pcm->PlayerInfo->RunsHere()) {
    Data.SetProperty(*pcm);
    message->EndPos = pcm->GetNormalAttackPoint(Data);
    pcm->AddSkillMsgToCache(message);
  }
  throwCollider = BaseBombController::Take(*pcm, Data);
  if (throwCollider) {
    throwCollider->Hang(pcm->appendObjectController->Bip001RHand);
    throwCollider->SetPlaceObjTrans();
  }
  ThrowSkill::Swing(
      [kind = static_cast<SkillEnums>(Data.SkillEnum)](AnimatorController& body, std::function<void()> thrown) {
        ::Swing(body, kind, std::move(thrown));
      },
      [this, message] { BeginAct(message); });
  BaseSkill::DoAction(message);
}

void HandBombSkill::BeginAct(const std::shared_ptr<SkillMessage>& message) {
  pcm->After(0.3, [self = Ref(this)] {
    if (self) self->Free();
  });
  if (!throwCollider) return;
  throwCollider->Object().SetParent(nullptr);
  message->StartPos = throwCollider->Position();
  throwCollider->InitWithBombInfo(BulletInfo::GetBulletInfo(*pcm, message, Data, shared_from_this()), pcm->AudioSource);
}

void HandBombSkill::Free() {
  pcm->EquipController->ShowWeaponObj(true);
  if (std::exchange(busy, false)) pcm->PlayerInfo->SetCanDoAnything();
}

void HandBombSkill::PlayerDie(int) { Free(); }

void HandBombSkill::RemoveAction() {
  if (busy) Free();
  ThrowSkill::RemoveAction();
}
