// What a fighter throws or sets down, and what comes of it. Every client runs its own copy; hits count where the
// thrower runs. A kind says how it flies, what ends its flight, and whom its blast hurts how much:
//
//   void FlashBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
//     BaseBombController::InitWithBombInfo(bomb, sound);
//     Fly(bomb.SkillMsg->StartPos, row.AttackDistance);
//   }
//   void FlashBombController::OnCollision(const Contact& contact) { Land(row.QianyaoTime); }
#pragma once

#include "data/Skill.h"
#include "fight/harm/BaseHarmController.h"

class AudioSource;
class PlayerInfo;

// Idle, in the air, stuck to something, fuse burning, burst, back in the pool
enum class BombState : int32_t { 生成 = 0, 飞行 = 1, 黏墙 = 2, 爆炸 = 3, 等待回收 = 4, 回收 = 5 };

class BaseBombController : public BaseHarmController {
 public:
  int BaseBombID = 0;  // the number of the message that made it
  BombState bombState = BombState::生成;
  FIELDS()

  // One of the kind that the row names, on the fighter's side, to be placed and sent off; empty when there is none.
  static Ref<BaseBombController> Take(PlayerControllerManager& fighter, const Skill& row);
  void Hang(Ref<SceneObject> hand);  // held there, harmless, until it is sent off
  virtual void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound);  // off it goes
  void InitWithWeaponInfo(const BulletInfo& shot) override;                       // the same from a gun's muzzle
  // The skill that made it goes on with it, and ends it.
  virtual void DoSkillActOn(const SkillMessage& message) {}
  virtual void DoSkillActEnd() {}
  // Its place in the hand, before it leaves.
  virtual void SetPlaceObjTrans() {}
  virtual void SetPlaceObjTransForDts() {}
  void SetCollider(bool on);
  // Until it has burst: pooled bombs change hands.
  bool IsOf(const BaseSkill& skill) const { return bombInfo.CSkillAct.get() == &skill; }

  // What makes bombs burst without a fuse: fighters and neutral objects. The other one spares the own side.
  static bool IsBombImmediately(const Contact& contact);
  static bool IsBombImmediatelyByEnemy(const Contact& contact);

  void OnFixedStep() override;  // falls, while it flies
  void OnDisabled() override;
  void OnContactBegan(const Contact& contact) override;
  void OnContactStays(const Contact& contact) override;

 protected:
  // The first thing that it touches. A kind that flies on sets isColldier back.
  virtual void OnCollision(const Contact& contact) {}
  bool isColldier = false;

  // In a bow to where its message says; so long is the way that its speed is meant for.
  void Fly(Vec3 pointA, float distance);
  void Drop(Vec3 from);   // straight down
  void StandOnGround();   // along with what moves below it
  void Land(float fuse);  // rolls on until it bursts
  // Onto a surface, up from it, and along with what that belongs to.
  Routine MucusOnWall(Vec3 normal, Ref<SceneObject> touched);

  Routine WillBomb(float fuse);
  void Bomb();  // the whole burst
  virtual Ref<SceneObject> ShowBurst();
  Ref<SceneObject> ShowBurst(int artId);
  virtual void TriggleAfterAction();  // paints, hurts, shakes
  void FlyOver();                     // back to the pool, in a moment

  // Of what lies in wait: who stands in a box around it.
  Ref<Collider> Touched(Vec3 size, LayerMask mask) const;

  // Parts of the burst
  bool Blast();  // paints and hurts; false: its thrower has left
  virtual void Paint(PlayerInfo& thrower) const;
  void StrikeAll(LayerMask victims);
  virtual LayerMask Victims(const PlayerInfo& thrower) const;
  virtual void Strike(Collider& touched);
  virtual float HarmAt(float distance) const;  // at most the row's radius away
  float HarmOn(const Collider& touched) const;
  // Who was touched, when this client runs that fighter and it isn't the thrower.
  Ref<PlayerControllerManager> OwnVictim(const Collider& touched) const;
  void AddBuffs(const Collider& touched) const;
  // To somebody whom it helps, and who runs here. The servers count hit points, so they hear of it: a hit without harm.
  void Help(PlayerControllerManager& fighter, Vec3 place) const;
  void ShakeNearby() const;
  // Covers the own screen for as long as the row says.
  Ref<SceneObject> CoverView() const;
  void StayFor(float seconds, SceneObject& effect) const;

  Ref<Body> cloneRigidbody() const;  // switched on while it moves by itself
  Colour willColor() const;          // of its effects
  BulletInfo bombInfo;
  Skill row;  // as it was when the bomb left
  Ref<AudioSource> willPlayerAudioSource;

 private:
  Routine RecoveryThisGameObject();
};
