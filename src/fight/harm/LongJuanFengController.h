// A tornado: runs along the ground, paints below it, and knocks out whom it reaches.
#pragma once

#include "fight/harm/BaseHarmController.h"

class LongJuanFengController : public BaseHarmController {
 public:
  void InitWithWeaponInfo(const BulletInfo& bullet) override;
  void OnFrame() override;
  FIELDS()

 private:
  void SkillEffectInTime() const;
  Vec3 GetGroundHitPoint(Vec3 point, float above) const;  // 0: none below it
  void LJFOver();
  bool Reaches(Vec3 body) const;

  BulletInfo bulletInfo;
  double nextEffectTime = 0, endTime = 0;
  Vec3 speed{0};
  Vec3 harmRange{0};  // radius, height
};
