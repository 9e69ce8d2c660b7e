/*
 * Leads into the lessons: the two Enter methods, also reachable as named screens, make a local
 * room and enter a lesson's map. Find turns a lesson's name into its routine, and BeginWithFight
 * puts off a call until the fight runs.
 */
#include "tutorial/Courses.h"

#include "core/GameCache.h"
#include "data/CombatRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "fight/flow/MapAction.h"
#include "fight/flow/ScenesManager.h"
#include "startup/LiveForEver.h"
#include "ui/Screens.h"

static const Screens::Is train("NewerTrainUI", [](int) { Courses::EnterNewerTrain(); }),
    moves("GuiderStart", [](int) { Courses::EnterMoves(); });

static Routine OnceItRuns(void (*show)()) {
  const auto isEntered = [] { return MapAction::gGammeScenesStat == GammeScenesStat::战斗; };
  // The one before may still begin while this one loads.
  const auto runs = [] { return ScenesManager::IsGameRun() && !MapAction::gLoadingUIShow; };
  // Ends as well when the fight is left before it runs, and then nothing is shown. The state must
  // already be 战斗 when this begins, or the wait is over at once.
  co_await Until([=] { return runs() || !isEntered(); });
  if (isEntered()) show();
}
void Courses::BeginWithFight(void (*show)()) { StartRoutine(*LiveForEver::Instance, OnceItRuns(show)); }

GuiderUI::Course Courses::Find(std::string_view lesson) {
  constexpr std::pair<std::string_view, GuiderUI::Course> All[] = {
      {"FirstFight", FirstFight}, {"Train", Train}, {"Combat", Combat}, {"Moves", Moves}};
  const auto found = std::ranges::find(All, lesson, [](const auto& entry) { return entry.first; });
  return found == std::end(All) ? nullptr : found->second;
}

void Courses::EnterNewerTrain() {
  constexpr int Man = 301, Woman = 302;  // recruits
  // Sex 1 takes row 301, any other value 302. Without that row the weapon id is 0.
  const Hero* const recruit = GameCache::HeroDatas.Find(GameCache::GameUserInfo->roleInfo->sex == 1 ? Man : Woman);
  RoomInfo::MakeLocal(FightStyle::训练关卡1).AddSelf(recruit ? recruit->WeaponId : 0);
  MapAction::EnterMap(nullptr, "Xinshou.Train1");
}

void Courses::EnterMoves() {
  RoomInfo::MakeLocal(FightStyle::新手引导).AddSelf();
  MapAction::EnterMap(nullptr, "Xinshou.Moves");
}
