// A bubble that lies where it burst, until its fighter calls it back: then it flies to him, and bursts on its way or at
// its end.
#pragma once

#include "fight/bombs/FlyingBubble.h"

class PaoPaoMarkController : public FlyingBubble {
 public:
  static void AddHuixuanSign(const BulletInfo& bullet, Vec3 place);
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void OnDisabled() override;
  void RemoveSignAsHuixuan();  // can't be called back any more

 protected:
  float HarmAt(float distance) const override;
  void TriggleAfterAction() override { Blast(); }

 private:
  void PaopaoHuiXuan(const Skill& recall);
  Scope waits;
};
