// The brush pen: swings while it is held, and flings ink at each swing. Its tip hurts who it touches.
#pragma once

#include "engine/scene/object.h"
#include "fight/skills/FlingSkill.h"

class BrushPenSkill : public FlingSkill {
 public:
  using FlingSkill::FlingSkill;
  void Cut() override;
  void UserSkillStart() override;
  using FlingSkill::UserSkillStart;
  void UserSkillEnd() override;  // after the next swing
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  void Begin(const std::shared_ptr<SkillMessage>& message);
  void End(const std::shared_ptr<SkillMessage>& message);
  void Swing(const std::shared_ptr<SkillMessage>& message);
  void SwingCopy(const std::shared_ptr<SkillMessage>& message);
  void Stop() { DoAction(Message(SkillState::结束)); }
  void WaitStop();
  void ShowStroke();
  void MoveHair(bool swings) const;

  Ref<SceneObject> QiangKouEffect;  // the stroke, which hurts
  double lastFireTime = -1;
  bool isStop = false;
  int toldSwings = 0;  // by another client, and not seen here yet
  std::shared_ptr<SkillMessage> last;
};
