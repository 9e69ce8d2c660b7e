// On a toe: leaves a print at each step. Drops in ink, ink for a moment after it, dust where it is dry, or what the
// outfit leaves.
#pragma once

#include <string>

#include "engine/scene/component.h"

class PlayerControllerManager;

class FootprintCollision : public Component {
 public:
  void Init(PlayerControllerManager& fighter, Ref<SceneObject> toes);
  void OnFixedStep() override;
  void Effect();
  FIELDS()

 private:
  Ref<PlayerControllerManager> pcm;
  Ref<SceneObject> tip;    // of the foot: prints point there
  std::string footEffect;  // of the outfit
  Vec3 lastPos{0};
  double footCD = 0;
};
