// The armour over a fighter's clothes.
#pragma once

#include "engine/scene/component.h"

struct CharacterEquip;

class HujiaController : public Component {
 public:
  virtual void ChangeHujia(const CharacterEquip* armour);  // null takes it off
  virtual void ShowHujiaMesh(bool) {}
};
