// Tower push: what each side defends.
#pragma once

#include "engine/render/renderers.h"
#include "fight/monsters/MonsterCtrl.h"

struct GuardData;
struct HomeData;

// Shoots at the nearest opponent in sight.
class Tower : public MonsterCtrl {
 public:
  int myHomeLoc = 1;                                           // its place among all; odd ones belong to the left side
  Ref<SceneObject> rotateTransform_x, rotateTransform_y, Gun;  // turns to whom it shoots at; points at him; the muzzle
  Ref<SceneObject> Rubble;                                     // what it falls into
  std::vector<Ref<Visual>> TeamParts;                          // in its side's colour
  FIELDS_AFTER(MonsterCtrl, myHomeLoc, rotateTransform_x, rotateTransform_y, Gun, Rubble, TeamParts)

  int Side() const { return myHomeLoc % 2; }
  virtual void Begin();  // in the colours of the fight
  void EachFrame();
  void Strike(float share);  // by the cannon: so much of a whole one
  void HurtByMonster(float) override {}
  bool Feels(int skill) const override;  // the cannon's shell takes its share by Strike
  void Aim(Vec3 place) const;
  void UpdateFreMessage(const GuardData& told);  // as the server has it

 protected:
  void DeHit(float hitValue) override;
  void Flinch() override {}
  void Die() override;

 private:
  void Fire(Vec3 target);
  float wait = 0;
};

// The core: nobody harms it while one of its towers stands. What its side does fills it with energy for the cannon.
class BaseCore : public Tower {
 public:
  static constexpr float Full = 100;
  Ref<SceneObject> Sphere_hudun;  // its shield
  FIELDS_AFTER(Tower, Sphere_hudun)
  float Energy = 0;
  bool MyHomeEnergyEnough() const;
  void HideHudun();
  void ActionDeadForFightResult();  // at the end, whatever was left of it
  void Begin() override;
  void UpdateFreMessage(const HomeData& told);

 protected:
  void DeHit(float hitValue) override;
};
