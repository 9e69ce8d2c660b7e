// The armour over a fighter's clothes, in battle royale.
#pragma once

#include <optional>

#include "data/CharacterRecords.h"
#include "engine/scene/component.h"

struct Item;

class HujiaController : public Component {
 public:
  std::optional<CharacterEquip> ChaEquipHuJia;  // with what is left of it
  const Item* HujiaItem = nullptr;

  void ChangeHujia(const CharacterEquip* armour);  // null takes it off; screens hear of every change
  FIELDS()
};
