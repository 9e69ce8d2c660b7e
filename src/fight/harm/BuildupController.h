// A charged shot: hits along its line at once, stretches a jet of ink to its end, and lets that fall to the ground as
// drops, which paint the whole strip below.
#pragma once

#include "fight/harm/BaseHarmController.h"
#include "fight/paint/PhysicalSimulation.h"

enum class BuildupState : int32_t {
  开始 = 0,
  持续并发射 = 1,  // the jet grows
  停留空中 = 2,    // and stays
  开始落地 = 3,    // drops fall
  落地 = 4,
  结束 = 5
};

// One of the drops. It hurts what it falls on.
class BuildupLittleCollider : public BaseHarmController {
 public:
  Vec3 boundSize{0.5f};
  FIELDS(boundSize)

  void AddColliderEvent(const BulletInfo& bullet, float charge, std::function<void()> landed);
  void OnFrame() override;
  void OnDisabled() override { falling = false; }

 private:
  BulletInfo bInfo;
  std::function<void()> colliderAction;
  bool falling = false;
  float pre = 1;  // the charge, 0..1
  Vec3 speed{0};
  LittleBoxPhysical littleBoxPhysical;
};

class BuildupController : public BaseHarmController {
 public:
  Ref<SceneObject> selfInstancebject;  // the jet, a metre long
  std::vector<Ref<BuildupLittleCollider>> objectsInEffect;
  FIELDS(selfInstancebject, objectsInEffect)

  void InitWithWeaponInfo(const BulletInfo& bullet) override;
  void OnFrame() override;

 private:
  void HitAtOnce();
  void Stretch(float share);
  void BeginDown();
  void Over();

  BulletInfo bulletInfo;
  BuildupState buildupState = BuildupState::开始;
  float length = 0, thisTimeFlyTime = 0, totalThisTimeFlyTime = 0;
  size_t downCount = 0;
  bool isUpRun = false;  // painted
  Scope flight;
};
