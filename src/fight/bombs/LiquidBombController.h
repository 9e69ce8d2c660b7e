// The plain ink grenade: flies in a bow, rolls on where it lands, and bursts when its fuse is over; on a fighter at
// once.
#pragma once

#include "fight/bombs/BaseBombController.h"

class ThrowCollider : public BaseBombController {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;

 protected:
  void OnCollision(const Contact& contact) override;
};

// Slows down when it is about to touch the floor, so that it doesn't bounce away.
class LiquidBombController : public ThrowCollider {
 public:
  void SetPlaceObjTransForDts() override;
  void OnFixedStep() override;
};

// Flies to its target at an even speed, however near that is.
class KonckPersonBombController : public ThrowCollider {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void SetPlaceObjTransForDts() override;
};
