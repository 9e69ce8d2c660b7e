// The spring trap: lies where it fell, and flings up the first opponent who steps on it.
#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "fight/bombs/StickingBomb.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/fighter/PlayerColliderController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/SkillMessage.h"

// Goes from the fall to 黏墙, where it can be stepped on, and then to 等待回收, after which neither a
// step nor an end sets it off again. DoSkillActEnd also clears a trap that is still falling.
class SpringTrapController : public StickingBomb {
 public:
  Vec3 BoundSize{1};
  Ref<SceneObject> Spring;  // jumps out
  FIELDS(BoundSize, Spring)

  void SetPlaceObjTrans() override;
  void InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) override;
  void DoSkillActEnd() override;
  void OnFixedStep() override;
  void OnDisabled() override;

 protected:
  // Other surfaces don't hold it, so it reaches 黏墙 only on these two layers.
  LayerMask Ground() const override { return Layer(SettingUtil::floorObjectLayer) | Layer(SettingUtil::taiziLayer); }

 private:
  Routine LastTooLong();
  Routine TriggerAttack(Ref<PlayerControllerManager> caught);
};

static const RegisterComponent<SpringTrapController> registered;

void SpringTrapController::SetPlaceObjTrans() { Object().SetLocalScale(0.4f); }

void SpringTrapController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  // An earlier use leaves the spring stretched to 6, so it is put back before the trap lies there
  // again.
  Spring->SetLocalScale(1);
  Object().SetRotation(Quat(1, 0, 0, 0));
  Tween::Scale(Object(), 1, 0.5f).Delay(0.5f);
  Drop(bomb.SkillMsg->StartPos + Up * 0.3f);
  // Listed for as long as it is in use; OnDisabled takes it out again.
  ScenesManager::BuffBaseBombs.emplace_back(*this);
  Run(LastTooLong());
}

void SpringTrapController::OnDisabled() {
  std::erase(ScenesManager::BuffBaseBombs, Ref<BaseBombController>(*this));
  StickingBomb::OnDisabled();
}

Routine SpringTrapController::LastTooLong() {
  // Five minutes after the throw an unused trap clears itself. If it has been sprung by then,
  // DoSkillActEnd does nothing.
  co_await Seconds(300);
  DoSkillActEnd();
}

void SpringTrapController::OnFixedStep() {
  BaseBombController::OnFixedStep();
  // In the air, and once sprung, it catches nobody.
  if (bombState != BombState::黏墙) return;
  const Ref<Collider> touched = Touched(BoundSize, QXFight::WillRayForEffectNoFloor(Object().Layer()));
  const Ref<PlayerColliderController> body = touched ? touched->Object().Get<PlayerColliderController>() : nullptr;
  if (!body || !body->pcm) return;
  // Set before the wait in TriggerAttack; otherwise the next fixed step would catch the same
  // fighter again.
  bombState = BombState::等待回收;
  // May be empty although a body was touched: then the spring still jumps, but nobody gets buffs
  // or is lifted.
  const Ref<PlayerControllerManager> caught = OwnVictim(*touched);
  if (caught)
    for (const Buff* const buff : row.SkillBuffs) {
      Debuger::Log("remove skillmsg----{}", BaseBombID);
      caught->playerBuffController->AddBuff(*buff, BaseBombID);
    }
  Run(TriggerAttack(caught));
}

Routine SpringTrapController::TriggerAttack(Ref<PlayerControllerManager> caught) {
  constexpr float High = 1.5f, Rises = 0.2f;
  co_await Seconds(0.9);
  Tween::Scale(Spring, {1, 6, 1}, 0.15f).Ease(OutBack);
  // Counts from the jump of the spring, so the trap stays for 0.6 seconds whether or not it lifts
  // somebody.
  const double end = Time::Now() + 0.6;
  // Lifts him 1.5 in 0.2 seconds, which is 7.5 a second: 0.15 in a frame of 0.02, so about ten
  // frames. He is checked in each frame, as he may vanish on the way up.
  for (float left = High; caught && left > 0; co_await NextFrame()) {
    // Taking the smaller one keeps a long last frame from lifting him above 1.5.
    const float step = std::min(left, High / Rises * Time::Delta());
    caught->rpcPlayerManager->Leap(0);  // he falls from up there
    caught->mCharactrerController->Move(Up * step);
    left -= step;
  }
  co_await Until([end] { return Time::Now() >= end; });
  FlyOver();
}

void SpringTrapController::DoSkillActEnd() {
  // A sprung trap is left to TriggerAttack, which puts it away itself; this keeps an end message
  // from cutting the jump short.
  if (bombState == BombState::等待回收) return;
  bombState = BombState::等待回收;
  FlyOver();
}
