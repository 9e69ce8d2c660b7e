// The launcher's shell: bursts at once on an enemy, else when it has bounced a few times or lain for a while.
#pragma once

#include "fight/bombs/BaseBombController.h"

class ZliudanpaoController : public BaseBombController {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnFrame() override;
  void OnContactStays(const Contact&) override {}  // only what it hits anew counts

 protected:
  void OnCollision(const Contact& contact) override;
  void TriggleAfterAction() override { Blast(); }

 private:
  bool Meets(const Contact& contact) const;
  float time = 0;  // until it should have arrived
  double hittime = 0;
  int HitCount = 0;
};
