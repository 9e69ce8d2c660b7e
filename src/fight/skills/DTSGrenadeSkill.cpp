// The grenade that is shown in the hand while the button is down, and thrown when it is let go.
#include "engine/base/clock.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/skills/ThrowSkill.h"
#include "ui/EffectRecoveryManager.h"

class DTSGrenadeSkill : public ThrowSkill {
 public:
  using ThrowSkill::ThrowSkill;
  void Cut() override;
  void UserSkill() override { DoAction(Message(SkillState::开始)); }
  void UserSkillStart() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  Ref<BaseBombController> TakeBomb(SkillMessage& release) override;

 private:
  void CreatColone();
  void Let(const std::shared_ptr<SkillMessage>& release);
  bool IsHeld() const;  // it doesn't wait there for ever
  Ref<BaseBombController> clone;
};

static const BaseSkill::Is<DTSGrenadeSkill> registered("DTSGrenadeSkill");

// One that only waited goes back to where it came from.
void DTSGrenadeSkill::Cut() {
  ThrowSkill::Cut();
  if (IsHeld()) clone->Object().SetActive(false);
}

void DTSGrenadeSkill::UserSkillStart() {
  if (!MayThrow() || !IsEnoughCostInk()) return;
  LastThrowTime = Time::Now();
  ChangeToPerson();
  DoAction(Message(SkillState::释放));
}

void DTSGrenadeSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  switch (message->CSkillState) {
    case SkillState::开始:
      CreatColone();
      pcm->AddSkillMsgToCache(message);
      return BaseSkill::DoAction(message);
    case SkillState::释放:
      return Let(message);
    default:
      return ThrowSkill::DoAction(message);
  }
}

bool DTSGrenadeSkill::IsHeld() const {
  return clone && clone->Object().Active() && clone->Object().IsBelow(pcm->Object());
}

void DTSGrenadeSkill::CreatColone() {
  pcm->AnimatorController->SetInterruptGatlingGun(true);
  pcm->AnimatorController->DTSThrowIdle();
  if (IsHeld()) clone->Object().SetActive(false);
  clone = BaseBombController::Take(*pcm, Data);
  if (!clone) return;
  clone->Get<RecoveryTime>()->PauseRecovery();
  clone->Hang(pcm->appendObjectController->Bip001RHand);
  clone->SetPlaceObjTransForDts();
}

// The others learn of it when it leaves the hand, so that it lands at the same place everywhere.
void DTSGrenadeSkill::Let(const std::shared_ptr<SkillMessage>& release) {
  Data.SetProperty(*pcm);
  Swing(&AnimatorController::DTSThrowGrenade, [this, release] {
    if (pcm->PlayerInfo->RunsHere()) {
      release->SkillPargam = OnTransport();
      release->EndPos = pcm->GetBombAttackPoint(Data.AttackDistance);
      pcm->AddSkillMsgToCache(release);
    }
    CreateController(release);
  });
}

Ref<BaseBombController> DTSGrenadeSkill::TakeBomb(SkillMessage& release) {
  if (!IsHeld()) return ThrowSkill::TakeBomb(release);
  release.StartPos = clone->Position();
  clone->Object().SetParent(nullptr);
  clone->Object().SetLocalScale(1);
  clone->Get<RecoveryTime>()->ResumeRecovery();
  return std::exchange(clone, nullptr);
}
