// The charge weapon: held, it charges, and a line shows how far it reaches by now; let go, it fires.
#pragma once

#include "engine/scene/component.h"
#include "fight/skills/BaseSkill.h"

class XuliLineController;

class XuliSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void SetAction(PlayerControllerManager& fighter) override;
  void Cut() override;
  void UserSkillStart() override;
  void UserSkillStart(Vec3) override;
  void UserSkillEnd() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

  static float Reach(float charge);  // the share of its distance: it grows in three steps

 private:
  bool MayLetGo() const;
  void Charge(const std::shared_ptr<SkillMessage>& message);
  void Fire(const std::shared_ptr<SkillMessage>& message, float charge);
  void EndXuliEffect();
  void ShowFullCharge();
  void ShowLine(bool shown);
  void Aim();
  void StopIK();

  Scope charge, aftermath;
  Ref<SceneObject> xuliEffect;  // at the muzzle, once it is full
  Ref<XuliLineController> xuLiLine;
  bool aims = false;  // the hands follow the crosshair
};

// From the muzzle to where a shot would end now.
class XuliLineController : public Component {
 public:
  static Ref<XuliLineController> Take(PlayerControllerManager& fighter, Ref<SceneObject> muzzle, float attackDistance);
  void OnLateFrame() override;
  FIELDS()

 private:
  Ref<PlayerControllerManager> pcm;
  float attackDistance = 0;
};
