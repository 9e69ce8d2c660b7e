/*
 * Turns a skill's number into its row or its behaviour, and finds a fighter's nearest opponent by
 * passing first the fighters and then the monsters through one comparison.
 */
#include "fight/skills/SkillServers.h"

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/monsters/MonstersManager.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillKinds.h"

const Skill* SkillServers::GetSkillByID(int skillID) { return GameCache::BaseSkills.Find(skillID); }

std::shared_ptr<BaseSkill> SkillServers::GetSkillLogic(int skillID) {
  const Skill* const row = GetSkillByID(skillID);
  return row ? BaseSkill::Make(SkillKind::Of(*row).className, *row) : nullptr;
}

Vec3 SkillServers::GetSkillPos(int userID) {
  const Ref<PlayerControllerManager> own = GameCache::GetPlayerPCM(userID);
  if (!own) return Vec3(0);
  const Vec3 from = own->Position();
  std::optional<Vec3> nearest;
  const auto consider = [&](Vec3 place) {
    // Strictly nearer: of two equally far opponents the first one stays, so a fighter wins a tie
    // against a monster.
    if (!nearest || glm::distance(from, place) < glm::distance(from, *nearest)) nearest = place;
  };
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->PlayerInfo->Group != own->PlayerInfo->Group && !fighter->PlayerInfo->Hp->IsDie())
      consider(fighter->Position());
  for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets()) consider(monster->Position());
  // An unknown user gives the same zero vector as a missing opponent, so the result alone doesn't
  // tell these cases apart.
  return nearest.value_or(Vec3(0));
}
