// Turns what a fighter, a monster or a lobby figure does into moves of its model: shots, charges, strokes, throws,
// jumps, seats. Code that belongs to a certain frame of a move comes along and runs there.
#pragma once

#include "fight/fighter/FightEnums.h"
#include "figures/AnimatorBase.h"

enum class BrushFireState : int32_t {
  待机 = 1,
  抬手 = 2,
  抖墨 = 3,
  刷地 = 4
};  // idle, raising, flicking, brushing the floor

class AnimatorController : public AnimatorBase {
 public:
  using CallBack = std::function<void()>;
  void OnStarted() override;
  FIELDS_AFTER(AnimatorBase)

  // Guns
  void SetFire(bool pisFire, CallBack fireCallBack = {});  // the callback runs when the gun is up
  void SetIsFire(bool val);
  bool GetIsFire() const;
  void SetIdleShoot(bool standing);
  void SetShootStand(bool standing);
  double LastFireTime = 0;  // of a mech's gun
  void SetLastFire();
  bool IsInterruptGatlingGun() const;
  void SetInterruptGatlingGun(bool value);  // a throw comes between
  void InterruptGatlingGun();
  void ResetGatling();

  // Charged shots
  float XuliTime = 0;  // seconds to the full charge; set before it begins
  bool IsXuliFire = false;
  void SetGatingXuliFire(bool spinning);
  // Begins a charge, or ends it: with `stat` 1 it is fired, and told how full it was, 0..1.
  void SetXuliFireAndCallBack(bool misfire, int stat, const std::function<void(float charge)>& OnFireCallBack = {},
                              const CallBack& NotFireCallBack = {});
  bool XuLiTimeIsEnough() const;
  float GetXuliTimePre() const;
  void ResetXuli();
  void MaiChong(bool isAct);

  // Brushes. `stroke`: the brush is on the floor; `cancelled`: a jump or a slide ended that; `flick`: the press was
  // short.
  BrushFireState brushFireState = BrushFireState::待机, brushPenFireState = BrushFireState::待机;
  void BrushFire(CallBack stroke, CallBack cancelled);
  void BrushFireEnd(CallBack flick, const CallBack& strokeEnds);
  void BrushMoveCancle();
  void ResetBrush();
  void BrushPenFire(CallBack stroke);
  void BrushPenFireEnd(const CallBack& strokeEnds);
  void ResetBrushPen();

  void ResetJiQiang();
  void ResetOfAllWeapon();
  void SetChangeWeapon(CallBack changed = {});
  void Die();

  // Throws and skills
  void ThrowGrenade(CallBack thrown);
  void DTSThrowIdle() { SetTrigger("DTSThrowIdle"); }
  void DTSThrowGrenade(CallBack thrown);
  void Huojiangpao(CallBack fired);
  void Fenghoupao(CallBack fired);
  void LoudSpeakerBack(CallBack fired);
  void PlaceSkill(const std::string& move, CallBack placed);
  void HitFloorSkill(CallBack hit);
  void HackerSkill(CallBack used);
  void BiologicalBombSkill(CallBack lifted, CallBack thrown);
  void InkinessSkill(CallBack thrown);
  void FearBombSkill(CallBack thrown);
  void IceBombSkill(CallBack thrown);
  void BlackHoleSkill(CallBack used);
  void DoSkill1(CallBack used);
  void ClusterBomb(CallBack used);

  // Walking and jumping
  Vec2 Speed() const;  // sideways, ahead
  void SetSpeed(Vec2 value);
  void SetSpeed();  // again, after a change of form
  bool IsJumping() const;
  void SetJump(bool isJump);
  void SetJumpSky();
  void SetJumpDown(bool strokeFollows);  // robots with brushes land on them
  void SetSlide(bool isSlide);
  Routine WaitToSetSlide();  // once somebody else's figure is there, if he still slides
  void SetAnimator(SelfMode form);
  void SetShake();
  void SetFly();
  void SetSkyDown();

  void SetSeize();
  void SetZhayan();

  // The lobby
  bool GetIsIdle() const;
  void SetIdle(bool isIdle);
  void SetChangeIdle();
  void SetSitType(float type);
  void SetSit();
  void SetSitChair();
  void SetSitRandom();
  void SetSitShenyao();
  void SetStand();
  // Previews, when a part of the outfit has changed
  void SetChangeHead();
  void SetChangeTrunk();
  void SetChangeFoot();
  void SetChangeFootEff();
  void SetChangeToIdle();

 private:
  template <class Register>
  void Act(AnimName trigger, Register registerEvent, CallBack callBack);
  void WriteBrush(int fireNext, int brushState, const char* trigger = nullptr);
  Ref<Animator> WeaponAnimator() const;
  Routine BrushBack(float seconds, BrushFireState AnimatorController::* state);
  void RestBrushIn(float seconds);
  Routine XuliNextEnd();
  void LandOnBrush();

  Vec2 speed{0};
  bool isFire = false, interrupted = false, isJumping = false, idle = false;
  double xuliBeginTime = 0;  // since the scene began; 0: no charge
  CallBack BrushBackCallBack;
  Running brushRests;
};
