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
  void Cut() override;
  void UserSkillStart() override;
  void UserSkillStart(Vec3 target) override;
  void UserSkillEnd() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  virtual void FullSpeed() { StartRoutine(firing, StartFire()); }
  virtual bool SlowsView() const { return true; }            // from the press on
  virtual bool HasInk() const { return IsEnoughInk(true); }  // for another burst
  virtual void Pay() { IsEnoughCostInk(); }                  // a bullet: a burst that has begun goes on
  virtual void RunDown();                                    // once they are let go
  Routine StartFire();
  Tween Turn(const Tracked& owner, float to, float seconds);
  void End();
  Ref<CrosshairController> Ring() const;

  enum class Barrels : uint8_t { Still, SpinningUp, Firing };
  Barrels barrels = Barrels::Still;
  bool IsFire() const;
  float spin = 0;  // 0..1: they fire at 1, and run down slowly
  Scope firing;    // from the press on
  Ref<SceneObject> xuliEffect;

 private:
  void Press(std::optional<Vec3> target);
  Vec3 Aim() const;
  bool MayFire() const;
  void Tell(const std::shared_ptr<SkillMessage>& message);

  void SpinUp();
  void AimWhileSpinning();
  void BulletFire(const std::shared_ptr<SkillMessage>& message);
  Routine OneTimeFire(SkillMessage message);
  void Stop();

  std::optional<Vec3> target;  // of robots
  Ref<SceneObject> xuliStartEff;
  InkSpill spill;
};

// Another kind: let go at full speed, it fires for as long as the barrels run on. Let go before, they keep their speed
// for the next time.
class GatlingGunSkill : public GatlingSkill {
 public:
  using GatlingSkill::GatlingSkill;
  void UserSkillEnd() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  bool IsCanGatlingFire() const { return barrels != Barrels::Still && spin >= 1; }
  void FullSpeed() override;
  bool SlowsView() const override { return false; }
  bool HasInk() const override { return true; }
  void Pay() override;
  void RunDown() override;
};
