// Arcs around the crosshair: from where the player is hit. Ahead is at the top, behind him at the bottom, and they stay
// with the attacker while one turns.
#pragma once

#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/component.h"

class PlayerControllerManager;

class HurtFrom : public Component {
 public:
  static inline Ref<HurtFrom> Instance;
  void Show(PlayerControllerManager& attacker);

  void OnCreated() override;
  void OnLateFrame() override;
  FIELDS()

 private:
  struct Arc {
    Ref<SceneObject> node;  // turns round the middle
    Ref<PlayerControllerManager> attacker;
    double hitAt;
  };
  std::vector<Arc> arcs;
};
