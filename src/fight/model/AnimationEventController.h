// Runs game code at the very frame of an animation: the grenade leaves the hand, the brush touches the floor. Code
// fills a slot beforehand, and the clip's event of that name runs it. The same object's hands hold and aim the weapon.
#pragma once

#include <functional>

#include "engine/anim/limbs.h"

struct Skill;

class AnimationEventController : public Component {
 public:
  using CallBack = std::function<void()>;

#define SLOT(register_, slot) \
  CallBack slot;              \
  void register_(CallBack callBack) { slot = std::move(callBack); }
  SLOT(FireAddEvent, fireCallBack)
  SLOT(BrushFireAddEvent, FireEndCallBack)
  SLOT(BrushAddFireEvent, BrushFireOnceEvent)
  SLOT(ChangeWeaponAddEvent, ChangeWeaponCallBack)
  SLOT(ThrowAddEvent, ThrowCallBack)
  SLOT(FengHouAddEvent, FengHouPaoCallBack)
  SLOT(MonsterFireAddEvent, MonsterFireCallBack)
  SLOT(TowerAttackAddEvent, TowerAttackCallBack)
  SLOT(TowerUpAddEvent, TowerUpCallBack)
  SLOT(TowerDownAddEvent, TowerDownCallBack)
  SLOT(PlaceAddEvent, PlaceCallBack)
  SLOT(HitFloorAddEvent, HitFloorCallBack)
  SLOT(HackerSkillAddEvent, HackerSkillCallBack)
  SLOT(InkinessAddEvent, InkinessCallBackThrow)
  SLOT(BlackHoleAddEvent, BlackHoleCallBack)
  SLOT(FearBombAddEvent, FearBombCallBackThrow)
  SLOT(IceBombAddEvent, IceBombCallBackThrow)
  SLOT(FishFlyAddEvent, FishFlyCallBack)
  SLOT(FishHumanFlyAddEvent, FishHumanFlyCallBack)
  SLOT(Skill1AddEvent, Skill1CallBack)
  SLOT(ClusterBombAddEvent, ClusterBombCallback)
#undef SLOT
  CallBack BiologicalCallBackUp, BiologicalCallBackThrow;
  void BiologicalBombAddEvent(CallBack up, CallBack thrown);
  CallBack ShowGZCallBack, ShowWeaponCallBack, ShowPersonCallBack, HideCallBack, ShowFishCallBack;
  void ToHumanAddEvent(CallBack showCan, CallBack showWeapon, CallBack showPerson, CallBack hide, CallBack showFish);
  CallBack MasterJumpCallBack, SecondJumpCallBack, JumpOverCallBack;
  void MasterJumpAddEvent(CallBack jump, CallBack second, CallBack over);

  // The weapon: its grips, and where the mount points. Directions lead from the muzzle to the target.
  void InitRecoilForce(const Skill& skill);
  void BeginRecoilForce(Vec3 direction);  // one shot's kick
  void BeginIKRotation(Vec3 direction);
  void BeginIKRotationOfBrush();
  void StopIKRotation();
  Ref<SceneObject> targetTransform;  // the mount; empty without a weapon

  void OnCreated() override;
  FIELDS()

 private:
  void Point(Vec3 direction, float factor = 1);
  void SetHands(float rightPosition, float rightRotation, float leftPosition, float leftRotation);
  Ref<TwoBoneLimb> rightHand, leftHand;
  bool isLeftHandEffect = true;  // who has held a launcher aims with one hand from then on
};

// The same for clips that only tell their end.
class AnimationEvent : public Component {
 public:
  std::function<void()> finishAction;
  void OnCreated() override;
  FIELDS()
};
