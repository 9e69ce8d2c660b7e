// What the bubble gun shoots. Walls protect from it.
#pragma once

#include "fight/bombs/FlyingBubble.h"

class BubbleGunController : public FlyingBubble {
 public:
  std::function<void()> FlyOverAction;  // once, when it has burst
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void AddHuixuanSign() const;  // leaves a bubble that can be called back

 protected:
  void Drip() override;
  void TriggleAfterAction() override;
  void Strike(Collider& touched) override;
};
