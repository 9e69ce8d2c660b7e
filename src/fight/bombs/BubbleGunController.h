// What the bubble gun shoots. Walls protect from it.
#pragma once

#include "fight/bombs/FlyingBubble.h"

class BubbleGunController : public FlyingBubble {
 public:
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;

 protected:
  bool IsCalledBack() const;  // by its fighter's special
  void Drip() override;
  void TriggleAfterAction() override;
  void Strike(Collider& touched) override;

 private:
  double lastInkLeakageTime = 0;
};
