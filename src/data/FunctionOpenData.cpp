/*
 * Decides by the player's level which functions are open, and which of them to introduce next.
 * Next builds on IsNew, and that on IsEnoughToOpenFun.
 */
#include "data/FunctionOpenData.h"

#include "data/GameCache.h"
#include "data/PrefsService.h"
#include "data/Role.h"

bool FunctionOpenData::IsEnoughToOpenFun(FunctionType type) {
  const FunctionOpenData* const rule = GameCache::functionOpenDataList.Find(static_cast<int>(type));
  // Open unless a rule forbids it: no row, or a role that isn't loaded yet, counts as enough.
  if (!rule || !GameCache::GameUserInfo || !GameCache::GameUserInfo->roleInfo) return true;
  return rule->IsEnoughToOpen(GameCache::GameUserInfo->roleInfo->level);
}

bool FunctionOpenData::IsNew(FunctionType type) {
  // The row is asked for again because a function without one is open from the start, and so never
  // new.
  return GameCache::functionOpenDataList.Find(static_cast<int>(type)) && IsEnoughToOpenFun(type) &&
         !PrefsService::GetGuiderFuncOpen(type);
}

FunctionType FunctionOpenData::Next() {
  using F = FunctionType;
  // The order is the priority: the first new one wins, and None means that nothing is left to
  // introduce.
  constexpr F Introduced[] = {F::商城,  F::邮箱,     F::军备, F::每日任务, F::好友, F::语音轮盘,   F::符文,
                              F::Bingo, F::首冲活动, F::战队, F::成就,     F::战阶, F::阵营战活动, F::等级地图};
  const auto next = std::ranges::find_if(Introduced, IsNew);
  return next == std::end(Introduced) ? F::None : *next;
}
