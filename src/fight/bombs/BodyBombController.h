// Bombs that a fighter lifts before they fly: they grow on their way, and burst at whatever they touch first.
#pragma once

#include "fight/bombs/BaseBombController.h"

class BodyBombController : public BaseBombController {
 public:
  void SetPlaceObjTrans() override;
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;

 protected:
  void OnCollision(const Contact& contact) override { Land(0); }
};

class FearBombController : public BodyBombController {
 public:
  void SetPlaceObjTransForDts() override;

 protected:
  void Strike(Collider& touched) override;
  float HarmAt(float distance) const override;
};
