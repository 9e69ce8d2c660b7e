// The hub of a fighter: where its parts find each other.
#pragma once

#include <memory>

#include "data/Skill.h"
#include "engine/scene/component.h"
#include "fight/fighter/PlayerInfo.h"

class BaseSkill;
class ClothesController;
class EquipsController;
class RobotBehaviorManager;

class PlayerControllerManager : public Component, public SkillUser {
 public:
  std::shared_ptr<::PlayerInfo> PlayerInfo;
  std::shared_ptr<BaseSkill> attackSkill, grenadeSkill, activeSkill, PassiveSkill, jijiaSkill;
  Ref<EquipsController> EquipController;
  Ref<ClothesController> ClothController;
  Ref<RobotBehaviorManager> robotBehaviorManager;
  Ref<SceneObject> NameObj;  // the name over its head
  bool IsShowName = true;
  int ClientClock = 0, ReceiveCount = 0;  // frames sent and received

  void DTSChangeWeapon(int itemId);  // battle royale: the weapon with all its skills
  void InitOtherPlayer();            // follows what another client sends
  void StandStill();                 // ends all that moves or glows about it
  void ClearBuffs(bool ownToo);      // those that came over the network, or all

  Bonus SkillBonus() const override { return {}; }
  void UseBuffCount(int buffType) override;
};
