/*
 * Walks through the fighters in GameCache and keeps the nearest one so far, passing over the dead
 * and those whom the filter refuses.
 */
#include "fight/fighter/NearestFighter.h"

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

Ref<PlayerControllerManager> NearestFighter(Vec3 place, float within,
                                            const std::function<bool(const PlayerControllerManager&)>& fits) {
  Ref<PlayerControllerManager> nearest;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || fighter->PlayerInfo->Hp->IsDie()) continue;
    const float away = glm::distance(fighter->Position(), place);
    if (away >= within || (fits && !fits(*fighter))) continue;
    nearest = fighter;
    // The radius shrinks with each find, so at equal distances the first one stays.
    within = away;
  }
  return nearest;
}
