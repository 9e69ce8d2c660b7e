// A time of free grenades: as long as the energy lasts, each press throws one.
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/DazhaoWarn.h"
#include "fight/skills/ThrowSkill.h"

// Wraps a ThrowSkill that does the throwing. The press that pays starts the time; presses while it
// runs throw.
class AlwaysGrenadeSkill : public BaseSkill {
 public:
  explicit AlwaysGrenadeSkill(const Skill& row);
  void SetAction(PlayerControllerManager& fighter) override;
  void RemoveAction() override;
  // Replaces the base's Cut, so just the grenade is broken off; the running time isn't touched
  // here.
  void Cut() override { grenadeSkill->Cut(); }
  void UserSkill() override;
  void UserSkillStart() override { UserSkill(); }
  void UserSkillStart(Vec3) override { UserSkill(); }
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  Routine WaitPersonMode();
  std::shared_ptr<ThrowSkill> grenadeSkill;
  double LastThrowTime = 0;
};

static const BaseSkill::Is<AlwaysGrenadeSkill> registered("AlwaysGrenadeSkill");

AlwaysGrenadeSkill::AlwaysGrenadeSkill(const Skill& row) : BaseSkill(row) {
  constexpr int Usual = 10001;
  const Skill* const thrown = Skill::GetHeroSkillByID(row.SkillEffect1 ? row.SkillEffect1 : Usual);
  // Without a row the grenade gets an empty one, so grenadeSkill is never null and needs no
  // checks.
  grenadeSkill = std::make_shared<ThrowSkill>(thrown ? *thrown : Skill());
}

void AlwaysGrenadeSkill::SetAction(PlayerControllerManager& fighter) {
  BaseSkill::SetAction(fighter);
  grenadeSkill->SetAction(fighter);
  // The grenade has its own copy of a row, apart from this skill's Data, and needs the fighter's
  // values too.
  grenadeSkill->Data.SetDamageRange();
  grenadeSkill->Data.SetBuffPool();
  grenadeSkill->Data.SetProperty(fighter);
}

void AlwaysGrenadeSkill::RemoveAction() {
  // Cuts the grenade through Cut and ends a throw that still waits for the form, so it has to come
  // while the grenade still has its fighter.
  BaseSkill::RemoveAction();
  grenadeSkill->RemoveAction();
}

// Robots don't throw by it: it would only cost their energy.
void AlwaysGrenadeSkill::UserSkill() {
  if (!IsCanDoSkill() || (pcm->PlayerInfo->ORoomUserInfo && pcm->PlayerInfo->ORoomUserInfo->isRobot)) return;
  if (pcm->IsActiveSkillTime(*this))
    StartRoutine(bound, WaitPersonMode());
  else if (IsEnoughCostInk())
    DoAction(Message(SkillState::开始));
}

Routine AlwaysGrenadeSkill::WaitPersonMode() {
  ChangeToPerson();
  // The change of form is just requested by a message, so the throw waits until it has happened.
  co_await Until([this] { return pcm->PlayerInfo->Form() == SelfMode::人形; });
  DoAction(Message(SkillState::释放));
}

void AlwaysGrenadeSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  const bool runsHere = pcm->PlayerInfo->RunsHere();
  if (message->CSkillState == SkillState::开始) {
    pcm->AddSkillMsgToCache(message);
    if (runsHere && pcm->PlayerInfo->Group == GameCache::MainPlayer()->PlayerInfo->Group) DazhaoWarn::Show(Data, *pcm);
  } else if (message->CSkillState == SkillState::释放) {
    if (runsHere) {
      // Checked here and not at the press, because several presses may wait for the form together;
      // the first to arrive throws and the rest stop here. With a CDTime of 2, a throw at 10
      // allows the next one after 12. Messages for fighters run elsewhere aren't checked again.
      if (Time::Now() - LastThrowTime <= grenadeSkill->Data.CDTime) return;
      LastThrowTime = Time::Now();
      // The target must be in the message before it is queued, since the other clients throw at
      // the point they are told.
      message->EndPos = pcm->GetBombAttackPoint(grenadeSkill->Data.AttackDistance);
      pcm->AddSkillMsgToCache(message);
    }
    // Runs on each client, with the target already in the message.
    grenadeSkill->Toss(message);
  }
  BaseSkill::DoAction(message);
}
