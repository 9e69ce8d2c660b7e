#pragma once

#include "fight/skills/BaseSkill.h"

struct Item;

class ChangeGunSkill : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  void SetAction(PlayerControllerManager& fighter) override;
  void Cut() override;
  void PlayerDie(int attacker) override;
  void UserSkillStart() override;
  void UserSkillStart(Vec3) override;
  void UserSkill() override;
  void UserSkillEnd() override;
  void TimeIsUp() override { UserSkillEnd(); }
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;
  void GameOverSkillEnd() override;
  void ChangeGun(int weapon);  // an item; with a move of the hands

 private:
  void Send(SkillState state, int weapon);
  Routine ToPersonThenDoAction(int weapon, float waitTime);
  void SwapSlowly(const Item& weapon);
  void Swap(const Item& weapon);
  const Item* originGunItem = nullptr;  // what the fighter came with
  const Item* takes = nullptr;          // while his hands move
};
