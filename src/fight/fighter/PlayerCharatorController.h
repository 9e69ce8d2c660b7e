// What a fighter's weapon puts into the world: projectiles, muzzle flashes, brush strokes, recoil, and the glow of a
// full energy gauge.
#pragma once

#include "engine/scene/component.h"

class BaseSkill;
class PlayerControllerManager;
struct Skill;
struct SkillMessage;

class PlayerCharatorController : public Component {
 public:
  void Init(PlayerControllerManager& fighter);
  void UpdateModel();  // each frame of a running fight
  FIELDS()

  void FireWithInstructions(const std::shared_ptr<SkillMessage>& message, const Skill& row, BaseSkill& skill);
  void FireWithInstructionsByJijia(const std::shared_ptr<SkillMessage>& message, const Skill& row, BaseSkill& skill);
  Ref<SceneObject> QiangKouEffect(int artId, const Colour& colour);
  Ref<SceneObject> QiangKouEffectParentNull(int artId, const Colour& colour);
  Ref<SceneObject> ShowOnWeapon(const std::string& effect, Vec3 place);  // from the muzzle
  Ref<SceneObject> XuliFullEff(const Colour& colour, Ref<SceneObject> place = nullptr);
  Vec3 GetFirDirction() const;
  void FengHouPao();  // thrown back by the own shot

  bool IsBrushMoving() const;
  void BeginBrushMoving();
  void EndBrushMoving();

  void DisableEnergyFull();
  void Die(int killer);
  Vec3 shootGunPos{0};

 private:
  void SetBrushMoving(bool moving);
  void Stroke();
  void ShowEnergyFull(bool full);
  void Fire(const std::shared_ptr<SkillMessage>& message, const Skill& row, BaseSkill& skill);

  Ref<PlayerControllerManager> pcm;
  Ref<SceneObject> glow;
  bool brushMoving = false, energyFull = false;
  Vec3 lastCharatorPos{0};  // of the last stroke
  float brushTime = 0;
  Vec3 recoil{0};
};
