#include "tutorial/Courses.h"

#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/flow/MapAction.h"
#include "ui/Screens.h"

static const Screens::Is train("NewerTrainUI", [](int) { Courses::EnterTrain(); }),
    moves("GuiderStart", [](int) { Courses::EnterMoves(); });

GuiderUI::Course Courses::Find(std::string_view lesson) {
  constexpr std::pair<std::string_view, GuiderUI::Course> All[] = {
      {"FirstFight", FirstFight}, {"Train", Train}, {"Moves", Moves}};
  const auto found = std::ranges::find(All, lesson, [](const auto& entry) { return entry.first; });
  return found == std::end(All) ? nullptr : found->second;
}

void Courses::EnterTrain() {
  RoomInfo::MakeLocal(FightStyle::训练关卡1).AddSelf();
  MapAction::EnterMap(nullptr, "Xinshou.Train1");
}

void Courses::EnterMoves() {
  RoomInfo::MakeLocal(FightStyle::新手引导).AddSelf();
  MapAction::EnterMap(nullptr, "Xinshou.Moves");
}
