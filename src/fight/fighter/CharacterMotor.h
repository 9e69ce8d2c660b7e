// Tells what the own fighter runs into. The others' clients tell of theirs.
#pragma once

#include <functional>

#include "engine/scene/component.h"

class CharacterMotor : public Component {
 public:
  std::function<void()> fallingToWater, hitByTrain;  // again and again while it touches one

  void OnContactBegan(const Contact& contact) override { OnContactStays(contact); }
  void OnContactStays(const Contact& contact) override;
  FIELDS()
};
