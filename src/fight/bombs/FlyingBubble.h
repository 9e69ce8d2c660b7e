// Bubbles fly straight until they touch something or their time is over. Then they burst.
#pragma once

#include "fight/bombs/BaseBombController.h"
#include "fight/paint/PhysicalSimulation.h"

class FlyingBubble : public BaseBombController {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnFrame() override;
  void OnDisabled() override;
  static void GiveRadius(Skill& row);  // a burst reaches far where the row has no radius

 protected:
  // `gain`: what is added to its speed in a second.
  void StartFly(Vec3 speed, Vec3 gain, float seconds);
  virtual void Drip() {}  // each frame of its flight
  void Paint(PlayerInfo& painter) const override;

 private:
  void FlyOverHit();
  bool flying = false;
  Vec3 speed{0}, gain{0};
  float time = 0;
  LittleBoxPhysical littleBoxPhysical{Vec3(0.5f, 0.5f, 1)};
};
