#include "data/FunctionOpenData.h"

#include "core/GameCache.h"
#include "data/Role.h"

bool FunctionOpenData::IsEnoughToOpenFun(FunctionType type) {
  const FunctionOpenData* const rule = GameCache::functionOpenDataList.Find(static_cast<int>(type));
  if (!rule || !GameCache::GameUserInfo || !GameCache::GameUserInfo->roleInfo) return true;
  return rule->IsEnoughToOpen(GameCache::GameUserInfo->roleInfo->level);
}
