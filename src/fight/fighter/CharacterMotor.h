// Tells what the own fighter runs into. The others' clients tell of theirs.
#pragma once

#include <functional>

#include "engine/scene/component.h"

class CharacterMotor : public Component {
 public:
  // Called again and again while it touches one.
  void AddFallingToWaterAction(std::function<void()> action);
  void AddHitByTrainAction(std::function<void()> action);

  void OnContactBegan(const Contact& contact) override { OnContactStays(contact); }
  void OnContactStays(const Contact& contact) override;
  FIELDS()

 private:
  std::function<void()> fallingToWater, hitByTrain;
};
