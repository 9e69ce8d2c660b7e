// A dressed character: body, clothes, weapon in hand, colours.
#pragma once

#include "ui/CharacterModel.h"

class CharacterFigure {
 public:
  // Changes clothes, weapon and colours of a figure. Another sex needs another figure.
  static void ChangeEquip(SceneObject& figure, const CharacterLook& look);
};
