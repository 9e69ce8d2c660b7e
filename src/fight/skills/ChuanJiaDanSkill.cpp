// The piercing gun: the fighter stops, takes aim, and sends one large shot.
#include "engine/base/clock.h"
#include "fight/fighter/PlayerCharatorController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"

namespace {

// One shot takes two messages. The start locks the fighter and plays the aiming move; the move's
// event then makes the release message, which fires. Other clients play the move from the first
// and fire only when the second reaches them.
class ChuanJiaDanSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void UserSkillStart() override { Fire({}); }
  void UserSkillStart(Vec3 target) override { Fire(target); }
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  void Fire(std::optional<Vec3> target);
  double lastFireTime = -1e9;
};

const BaseSkill::Is<ChuanJiaDanSkill> registered("ChuanJiaDanSkill");

void ChuanJiaDanSkill::Fire(std::optional<Vec3> target) {
  if (Time::Now() - lastFireTime < Data.CDTime || !IsCanDoSkill() || !IsEnoughCostInk()) return;
  // The pause runs from the press, so a shot that is broken off later has used it up as well.
  lastFireTime = Time::Now();
  const auto start = Message(SkillState::开始, target);
  if (!ChangeToPerson()) return DoAction(start);
  constexpr double Changes = 0.1;  // seconds until he stands there as a person
  pcm->PlayerInfo->locks.Add(hold, Locks::Act);
  After(hold, Changes, [this, start] { DoAction(start); });
}

void ChuanJiaDanSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  constexpr double Longest = 1;  // seconds that he stands
  if (message->CSkillState == SkillState::释放) {
    pcm->playerCharatorController->FireWithInstructions(message, Data, *this);
  } else if (message->CSkillState == SkillState::开始) {
    if (pcm->PlayerInfo->RunsHere()) pcm->AddSkillMsgToCache(message);
    if (message->EndPos != Vec3(0)) pcm->RobotLookAtPos(message->EndPos);
    pcm->PlayerInfo->locks.Add(hold);
    // Ends his stand if the move's event hasn't done so within a second.
    After(hold, Longest, [this] { Cut(); });
    pcm->AnimatorController->DoSkill1([this, message, move = LifeMark(hold)] {
      // This test must precede Cut: an event that comes late could otherwise cut a newer shot.
      if (move.Over()) return;
      Cut();
      if (!pcm->PlayerInfo->RunsHere() || !IsDoSkillCanDo()) return;
      Data.SetProperty(*pcm);
      // An EndPos of zero stands for no given target, and the aim is then worked out at the event,
      // after the row's properties are set for this fighter.
      const Vec3 aim = message->EndPos == Vec3(0) ? pcm->GetNormalAttackPoint(Data) : message->EndPos;
      const auto shot = Message(SkillState::释放, WithinReach(aim));
      AddTempToSend(shot);
      DoAction(shot);
    });
  }
  BaseSkill::DoAction(message);
}

}  // namespace
