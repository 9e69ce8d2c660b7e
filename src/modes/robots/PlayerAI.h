// Plays the own fighter with his stick and buttons, for stories and for whoever wants to watch: after the nearest
// opponent, painting the way, into the ink when the tank is empty.
#pragma once

#include "engine/scene/component.h"

class PlayerControllerManager;

class PlayerAI : public Component {
 public:
  static void Play();  // from now on
  static void DestroyAI();
  FIELDS()
  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // The nearest of the other side within that many metres, if there is one.
  Ref<PlayerControllerManager> GetTarget(float distance) const;
  bool Sees(const PlayerControllerManager& target) const;
  void Chase(const PlayerControllerManager& target);
  void Fire(const Ref<PlayerControllerManager>& target);
  bool Refills();
  void LookAtTarget(Vec3 place);
  void Press(bool fires);

  std::vector<Vec3> way;  // corners
  double wayUntil = 0, formSince = 0, sideUntil = 0;  // game time
  float side = 1;
  bool pressed = false;
};
