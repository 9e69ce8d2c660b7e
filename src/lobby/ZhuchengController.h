// The walkable city: a square by the harbour with people who pass their time, benches, and somebody to talk to.
#pragma once

#include <set>

#include "engine/scene/component.h"

class Json;

class ZhuchengController : public Component {
 public:
  static inline Ref<ZhuchengController> Instance;
  Ref<SceneObject> Start;        // where the player comes in
  Ref<SceneObject> CCityShadow;  // shown unless effects are low

  void OnCreated() override;
  void OnStarted() override;
  FIELDS(Start, CCityShadow)

 private:
  void Furnish();
  void AddOtherPlayers(const Json& reply);
  std::set<int> others;  // by role
};
