// Gestures of players in the walkable lobby, made alone, or with another one to whom the first one walks up.
#pragma once

#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/routine.h"

class Json;
class MatchRoomPlayer;
struct Item;

class InteractionLogic {
 public:
  static void DoInteraction(const Json& push);
  // With everybody who takes part, in their order.
  static void DoSingleJH(const Item& JHItem, const std::vector<int>& PlayerIDs);
  static void DoDoubleJH(const Item& JHItem, const std::vector<int>& PlayerIDs);
  static void DoLookAt(MatchRoomPlayer& who, Vec3 place);

 private:
  static Routine WalkUp(Ref<MatchRoomPlayer> first, Ref<MatchRoomPlayer> second, const Item* gesture,
                        std::vector<int> players);
};
