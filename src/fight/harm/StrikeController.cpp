/*
 * The clock shared by the ultimates. Ready copies the bullet, Begin starts the lead, and OnFrame
 * goes from lead to strikes to idle, calling WillToPos once, SkillEffectInTime at each strike and
 * Over at the end. Ready has to come before Begin, as it sets the phase back to idle.
 */
#include "fight/harm/StrikeController.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/harm/BaseHarmController.h"
#include "ui/EffectRecoveryManager.h"

void StrikeController::Ready(const BulletInfo& bullet) {
  row = *bullet.SkillInfo;
  shot = bullet;
  // Must follow the copy of the bullet, which would overwrite it. What a derived class changes in
  // `row` then reaches whoever is given `shot`.
  shot.SkillInfo = &row;
  phase = Phase::Idle;
}

void StrikeController::Begin(float seconds) {
  phase = Phase::Lead;
  lead = seconds;
  since = Time::SinceSceneLoad();
}

void StrikeController::OnFrame() {
  constexpr double Pause = 0.6;
  const double now = Time::SinceSceneLoad();
  if (phase == Phase::Lead && now - since >= lead) {
    phase = Phase::Strikes;
    // `next` is now, so the first strike falls in the same frame as WillToPos.
    since = next = now;
    WillToPos();
  }
  if (phase != Phase::Strikes) return;
  // Tested before the strike: with a KeepTime of 2 the strikes come at about 0, 0.6, 1.2 and 1.8
  // seconds, and none at 2.
  if (now - since >= row.KeepTime) return Over();
  if (now < next) return;
  next = now + Pause;
  SkillEffectInTime();
}

void StrikeController::OnDisabled() {
  phase = Phase::Idle;
  // Lets go of the fighter, so IsOf no longer matches him while the object waits.
  shot = {};
}

void StrikeController::SkillEffectInTime() {
  // Before the test of where the fighter runs, so other clients feel the strike too.
  ShakeCam();
  const Ref<PlayerControllerManager> caster = shot.PCM;  // another one may have his number by now
  if (!caster || !caster->PlayerInfo->RunsHere()) return;
  Paint(*caster->PlayerInfo);
  BaseHarmController::HurtAll(*caster, row.ID, shot.SkillMsgIdx, [this](Vec3 place) { return HarmAt(place); });
}

void StrikeController::Over() {
  phase = Phase::Idle;
  Get<RecoveryTime>()->WaitForRecoveryWithTime();
}

void StrikeController::ShakeCam() const {
  constexpr float Lasts = 0.4f;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (own && !own->PlayerInfo->Hp->IsDie() && LiveForEver::CameraFlow && IsFelt(*own))
    LiveForEver::CameraFlow->DazhaoShake(shake, Lasts);
}

Ref<SceneObject> StrikeController::Show(int artId, Vec3 place, Quat turn) const {
  using Effects = EffectRecoveryManager;
  return Effects::ShowAt(place, Effects::GetEffectGameObject(artId, shot.EffColor.ToColor().Alpha(1)), turn);
}

void StrikeController::End(const Ref<SceneObject>& effect) {
  // A null effect, or one without RecoveryTime, is passed over.
  if (const Ref<RecoveryTime> life = effect ? effect->Get<RecoveryTime>() : nullptr) life->WaitForRecoveryWithTime();
}
