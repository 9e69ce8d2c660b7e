// What avatars in the walkable lobby tell each other, and the weapon picked in the shooting range.
#pragma once

#include <vector>

#include "engine/base/event.h"
#include "engine/base/maths.h"

struct Item;

class EventHandlerManager {
 public:
  static inline Event<int, const Vec3&> OnPositionChange;                   // a user id, and where he goes
  static inline Event<const Item&, const std::vector<int>&> OnInteraction;  // a gesture, and who takes part, in order
  static inline Event<int> OnWeaponChange;                                  // the item's id

  static void RaisePositionChange(int sender, const Vec3& pos);
  static void RaiseOnInteraction(const Item& JHItem, const std::vector<int>& PlayerIDs);
  static void RaiseWeaponChange(int sender);
};
