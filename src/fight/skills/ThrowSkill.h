// Throws: the press begins, and the bomb leaves the hand a moment later, to where the thrower looks then.
#pragma once

#include "engine/scene/routine.h"
#include "fight/skills/BaseSkill.h"

class AnimatorController;
class BaseBombController;

class ThrowSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void RemoveAction() override;
  void Cut() override;
  void UserSkillStart() override;
  void UserSkillStart(Vec3 target) override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

  // The move, and then the bomb, to where the message says.
  void Toss(const std::shared_ptr<SkillMessage>& release);
  // 2 above the car of the transport battle, which takes along what lies on it, else 1.
  static float GrenadeIsOnTransport(Vec3 point);

 protected:
  bool MayThrow() const;  // a second since the last time
  bool IsOut() const;     // the last bomb hasn't burst yet
  virtual void MainPlayerThrow(const std::shared_ptr<SkillMessage>& start);
  // The throwing move. The bomb leaves at its event or when something cuts it, unless the thrower died.
  using Move = std::function<void(AnimatorController&, std::function<void()> event)>;
  void Swing(const Move& move, std::function<void()> leaves);
  virtual Vec3 Aim() const;  // when the bomb leaves
  virtual void Number(SkillMessage& release) {}
  virtual Ref<BaseBombController> TakeBomb(SkillMessage& release);
  virtual void CreateController(const std::shared_ptr<SkillMessage>& release);
  void ShowWeapon();  // in a moment
  virtual float OnTransport() const;

  Ref<BaseBombController> throwCollider;  // the last one
  double LastThrowTime = 0;

 private:
  void LetGo();
  void Release(const SkillMessage& start, std::optional<Vec3> target);
  std::function<void()> inHand;  // what leaves it
  Running showing;
};
