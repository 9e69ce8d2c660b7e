// The remote-controlled bomb: one press throws it, the next lets it burst.
#include "engine/base/clock.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/skills/ThrowSkill.h"

class ControlledBombSkill : public ThrowSkill {
 public:
  using ThrowSkill::ThrowSkill;
  void UserSkillStart() override;
  bool WaitsForPress() const override { return IsOut(); }
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  float OnTransport() const override { return 1; }  // cars leave it behind
};

static const BaseSkill::Is<ControlledBombSkill> registered("ControlledBombSkill");

// With no bomb out, the press is an ordinary throw. Otherwise it sends an end message, and it
// restarts the pause between throws just as a throw does.
void ControlledBombSkill::UserSkillStart() {
  if (!IsOut()) return ThrowSkill::UserSkillStart();
  if (!MayThrow()) return;
  LastThrowTime = Time::Now();
  DoAction(Message(SkillState::结束));
}

void ControlledBombSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  if (message->CSkillState != SkillState::持续) ThrowSkill::DoAction(message);
  // Cleared only after ThrowSkill has handled the end, so that the base still has the bomb while
  // it does.
  if (message->CSkillState == SkillState::结束) throwCollider = nullptr;
}
