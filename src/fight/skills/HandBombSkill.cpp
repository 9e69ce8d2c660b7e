/*
 * Puts a bomb in the fighter's hand, plays the throw for its kind and lets it fly when the
 * animation says so. Checks and ink come first, in UserSkill; DoAction then sets the aim, takes
 * the bomb and starts the swing. `throwCollider` carries the bomb from TakeInHand to the swing's
 * callback.
 */
#include "fight/skills/HandBombSkill.h"

#include "engine/base/clock.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"

// One class under four names: the row's SkillEnum tells the swings apart.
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
  // Other kinds ignore the press and only start through UserSkill.
  if (IsGrenade(Data)) UserSkill();
}

void HandBombSkill::UserSkill() {
  if (!MayThrow()) return;
  // Stamped before the ink is checked, so a try without ink counts as a throw as well.
  LastThrowTime = Time::Now();
  if (IsEnoughCostInk()) BeginOnGround();
}

void HandBombSkill::UserSkillStart(Vec3) { UserSkillStart(); }

void HandBombSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  if (message->CSkillState != SkillState::开始) return;
  if (pcm->PlayerInfo->RunsHere()) {
    Data.SetProperty(*pcm);
    message->EndPos = Aim();
    pcm->AddSkillMsgToCache(message);
  }
  // Before the swing, whose callback needs the bomb.
  TakeInHand();
  ThrowSkill::Swing(
      [kind = static_cast<SkillEnums>(Data.SkillEnum)](AnimatorController& body, std::function<void()> thrown) {
        ::Swing(body, kind, std::move(thrown));
      },
      [this, message] {
        // Also without a bomb, or nothing here would end the skill.
        WaitSkillOver(0.3f);
        if (!throwCollider) return;
        // Read while the bomb still hangs in the hand, so that it starts where it is seen.
        message->StartPos = throwCollider->Position();
        Send(*throwCollider, message);
      });
  BaseSkill::DoAction(message);
}

Vec3 HandBombSkill::Aim() const { return pcm->GetNormalAttackPoint(Data); }

void HandBombSkill::TakeInHand() {
  throwCollider = BaseBombController::Take(*pcm, Data);
  if (!throwCollider) return;
  throwCollider->Hang(pcm->appendObjectController->Bip001RHand);
  throwCollider->SetPlaceObjTrans();
}

void HandBombSkill::Send(BaseBombController& bomb, const std::shared_ptr<SkillMessage>& message) {
  // Off the hand before it flies, or the arm would carry it along.
  bomb.Object().SetParent(nullptr);
  bomb.InitWithBombInfo(BulletInfo::GetBulletInfo(*pcm, message, Data, shared_from_this()), pcm->AudioSource);
}

void HandBombSkill::WaitSkillOver(float seconds) {
  After(hold, seconds, [this] { DoSkillEnd(); });
}
