// The detection bomb. Its release is told as an end, and any step but the first one brings a bomb.
#include "fight/skills/ThrowSkill.h"

class DetectionSkill : public ThrowSkill {
 public:
  using ThrowSkill::ThrowSkill;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  void Number(SkillMessage& release) override { release.CSkillState = SkillState::结束; }
};

static const BaseSkill::Is<DetectionSkill> registered("DetectionSkill");

void DetectionSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  if (message->CSkillState == SkillState::开始) return ThrowSkill::DoAction(message);
  CreateController(message);
  BaseSkill::DoAction(message);
}
