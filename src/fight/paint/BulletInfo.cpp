/*
 * Fills in a shot's record for a fighter or for a monster. Just one of PCM and MC gets set, so
 * users have to check which one they hold.
 */
#include "fight/paint/BulletInfo.h"

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/monsters/MonsterCtrl.h"

BulletInfo BulletInfo::GetBulletInfo(PlayerControllerManager& pcm, std::shared_ptr<SkillMessage> skillMsg,
                                     const Skill& skillInfo, std::shared_ptr<BaseSkill> skillAct) {
  BulletInfo bullet;
  bullet.PCM = pcm;
  // Only the address is kept, so the skill must outlive the bullet.
  bullet.SkillInfo = &skillInfo;
  bullet.CSkillAct = std::move(skillAct);
  bullet.SkillMsg = std::move(skillMsg);
  bullet.AttackUserID = pcm.PlayerInfo->UserId;
  // Robot enemies are fighters by build but count as monsters when they hit.
  bullet.AttackRace = pcm.PlayerInfo->isRobotEnemy ? Race::怪物 : Race::人;
  bullet.EffColor = pcm.PlayerInfo->SelfColor;
  return bullet;
}

BulletInfo BulletInfo::GetBulletInfo(MonsterCtrl& mc, std::shared_ptr<SkillMessage> skillMsg, const Skill& skill) {
  BulletInfo bullet;
  bullet.MC = mc;
  bullet.SkillInfo = &skill;
  bullet.SkillMsg = std::move(skillMsg);
  bullet.AttackUserID = mc.UserId;
  bullet.AttackRace = Race::怪物;
  // Without an own fighter the colour stays at its default.
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer()) bullet.EffColor = own->PlayerInfo->OtherColor;
  return bullet;
}
