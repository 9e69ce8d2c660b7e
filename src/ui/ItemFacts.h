// What dialogs and reward lists want to know of an item.
#pragma once

#include <memory>
#include <string>

struct Sprite;

class ItemFacts {
 public:
  static bool Exists(int itemId);
  static bool IsEquipment(int itemId);
  static bool IsWearable(int itemId);  // gestures and battle voices are equipment that nobody puts on
  static int Owned(int itemId);        // how many the player has
  static std::string Name(int itemId);
  static std::shared_ptr<Sprite> Icon(int itemId);  // null when the item or its picture is unknown
};
