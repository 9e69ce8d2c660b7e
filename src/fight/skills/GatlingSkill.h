// The gatling: while its button is held the barrels spin up, and then it fires in bursts of four.
#pragma once

#include "engine/scene/routine.h"
#include "engine/scene/tween.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/InkSpill.h"

class CrosshairController;

class GatlingSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void RemoveAction() override;
  void PlayerDie(int attacker) override;
  void UserSkillStart() override { Press({}); }
  void UserSkillStart(Vec3 target) override { Press(target); }
  void UserSkillEnd() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 private:
  enum class Barrels : uint8_t { Still, SpinningUp, Firing };

  void Press(std::optional<Vec3> target);
  Vec3 Aim() const;
  bool MayFire() const;
  void Tell(const std::shared_ptr<SkillMessage>& message);

  void SpinUp();
  Tween Turn(const Tracked& owner, float to, float seconds);
  Ref<CrosshairController> Ring() const;
  void AimWhileSpinning();
  Routine StartFire();
  void BulletFire(const std::shared_ptr<SkillMessage>& message);
  Routine OneTimeFire(SkillMessage message);
  void Stop();

  Barrels barrels = Barrels::Still;
  float spin = 0;              // 0..1: they fire at 1, and run down slowly
  std::optional<Vec3> target;  // of robots
  Scope firing;                // from the press on
  Ref<SceneObject> xuliStartEff, xuliEffect;
  InkSpill spill;
};
