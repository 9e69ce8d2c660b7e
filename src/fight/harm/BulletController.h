// A bullet: flies straight, then falls, and leaves its ink where it hits.
#pragma once

#include "data/Skill.h"
#include "fight/harm/BaseHarmController.h"
#include "fight/paint/PhysicalSimulation.h"

enum class BulletState : uint8_t { 生成, 飞行, 飞行结束 };  // made, in the air, landed

class BulletController : public BaseHarmController {
 public:
  Ref<SceneObject> selfInstancebject;                // what is seen of it
  std::vector<Ref<SceneObject>> brushEffectObjects;  // drops of a flicked brush, each with ink of its own
  FIELDS(selfInstancebject, brushEffectObjects)

  void InitWithWeaponInfo(const BulletInfo& bullet) override;  // from a fighter's muzzle
  void InitWitSprinker(const BulletInfo& bullet);              // from a device, which the message's facing describes
  void OnFrame() override;

 private:
  void Start(const BulletInfo& bullet);
  void Fly();
  void Trail();
  void Sweep(Vec3 step);
  void Touch(Vec3 place, Vec3 step);
  void FlyOverInBulletHit(const Hit& hit);
  void Drop(const SceneObject& drop, Vec3 place, Vec3 normal);
  bool Is(std::initializer_list<SkillEnums> kinds) const;

  BulletInfo bulletInfo;
  BulletState bulletState = BulletState::生成;
  bool isCalDis = false, fresh = false;
  float time = 0;  // of straight flight
  Vec3 speed{0}, downSp{0};
  LittleBoxPhysical littleBoxPhysical{Vec3(0.2f, 0.2f, 0.9f)};
};
