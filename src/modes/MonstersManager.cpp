/*
 * Filters the shared list into a new vector in the same order, leaving out null entries, the dead
 * and those switched off.
 */
#include "modes/MonstersManager.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"

std::vector<Ref<MonsterCtrl>> MonstersManager::Targets() {
  std::vector<Ref<MonsterCtrl>> targets;
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::推塔) return targets;
  for (const Ref<MonsterCtrl>& monster : MonsterList)
    if (monster && !monster->IsDead() && monster->Object().Active()) targets.push_back(monster);
  return targets;
}
