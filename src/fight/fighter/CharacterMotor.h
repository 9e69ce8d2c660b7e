// Tells what the own fighter runs into. The others' clients tell of theirs.
#pragma once

#include <functional>

#include "engine/scene/component.h"

class CharacterMotor : public Component {
 public:
  std::function<void()> fallingToWater;  // again and again while it touches water

  void OnContactBegan(const Contact& contact) override;
  void OnContactStays(const Contact& contact) override { OnContactBegan(contact); }
  FIELDS()
};
