// One shot or blast: who made it, with which skill, in which colour. Whatever flies, hurts or paints carries one.
#pragma once

#include <memory>

#include "core/TeamColours.h"
#include "engine/base/ref.h"
#include "fight/fighter/FightEnums.h"

class BaseSkill;
class MonsterCtrl;
class PlayerControllerManager;
struct Skill;
struct SkillMessage;

class BulletInfo {
 public:
  Ref<PlayerControllerManager> PCM;  // the fighter, or
  Ref<MonsterCtrl> MC;               // the monster that fired
  const Skill* SkillInfo = nullptr;  // a table's row, or that of CSkillAct
  std::shared_ptr<BaseSkill> CSkillAct;
  std::shared_ptr<SkillMessage> SkillMsg;
  int AttackUserID = 0;
  Race AttackRace = Race::None;
  QxColor EffColor;           // of effects; a monster's are in the colour of the other side
  int SkillMsgIdx = 0;        // of the message; who fires sets it
  int attackUserRoomLoc = 0;  // the seat, where who fires tells it

  static BulletInfo GetBulletInfo(PlayerControllerManager& pcm, std::shared_ptr<SkillMessage> skillMsg,
                                  const Skill& skillInfo, std::shared_ptr<BaseSkill> skillAct);
  static BulletInfo GetBulletInfo(MonsterCtrl& mc, std::shared_ptr<SkillMessage> skillMsg, const Skill& skill);
};
