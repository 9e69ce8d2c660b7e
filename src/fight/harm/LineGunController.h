// A shot as large as a box: flies straight, bursts at what it hits or at its end, and leaves a strip of ink there.
#pragma once

#include "fight/harm/BaseHarmController.h"
#include "fight/paint/PhysicalSimulation.h"

class LineGunController : public BaseHarmController {
 public:
  Ref<SceneObject> selfInstancebject;  // what is seen of it
  Vec3 boundSize{1};
  FIELDS(selfInstancebject, boundSize)

  void InitWithWeaponInfo(const BulletInfo& bullet) override;
  void OnFrame() override;

 private:
  void BombOfOver();

  BulletInfo bulletInfo;
  bool flying = false;
  float time = 0;  // left to fly
  Vec3 speed{0};
  BoxPhysical boxPhysical;
};
