// Rockets that fall on a place and keep striking around it.
#pragma once

#include "fight/harm/StrikeController.h"

class RocketController : public StrikeController {
 public:
  static constexpr int Bombardment = static_cast<int>(SpeSkillId::轰炸);  // as an attacker: nobody
  Ref<SceneObject> CObj;                                                  // the launcher as it is seen
  FIELDS(CObj)

  // On the end of the bullet's message.
  void InitWithRocketInfo(const BulletInfo& bullet);
  void HideObj();

 private:
  void WillToPos() override;
  void SkillEffectInTime() override;
  void Over() override;
  void Paint(PlayerInfo& caster) override;
  float HarmAt(Vec3 place) const override;
  bool IsFelt(const PlayerControllerManager& own) const override;
  bool IsWithin(Vec3 place) const;

  Ref<SceneObject> skyEffectObject, groudEffectObject;
  int radius = 0;  // strikes so far: its ink spreads
};
