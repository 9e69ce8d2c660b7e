// Several bubbles burst together. Each leaves one that can be called back.
#pragma once

#include "fight/bombs/BaseBombController.h"

class PaoYanbaoController : public BaseBombController {
 public:
  std::vector<Ref<SceneObject>> MarkPoints;
  FIELDS_AFTER(BaseBombController, MarkPoints)
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;

 protected:
  float HarmAt(float distance) const override;

 private:
  Routine DoBomb();
};
