/*
 * Turns the contact of a brush into hits at a steady rate, whatever the frame rate. The shared
 * OnFrame works out how many touches are due, asks the subclass through Touched what the brush
 * meets, and passes a stroke built from the fighter's current attack skill to HitOther. Init has
 * to supply the fighter first; until then frames cause no hits.
 */
#include "fight/harm/BrushController.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/skills/BaseSkill.h"

static const RegisterComponent<BrushController> roller;
static const RegisterComponent<BrushPenController> pen;

void BrushHarm::Init(PlayerControllerManager& fighter) {
  pcm = fighter;
  QXFight::SetEffectObjectLayer(Object(), fighter.PlayerInfo->UserId);
}

void BrushPenController::Init(PlayerControllerManager& fighter) {
  // Must come first: it sets the layer that the collision box reads below.
  BrushHarm::Init(fighter);
  lbPhysical.boundSize = BoundSize;
  lbPhysical.OnInitBrushWithColliderAndLayer(Object().Layer(), Object().Scale());
}

Hit BrushPenController::Touched() const {
  const Hit hit = lbPhysical.isCollisionToOther(Position(), Object().Rotation());
  if (hit) Debuger::LogError("pcm.attackSkill.Data2.AttackValue {}", pcm->attackSkill->Data2.AttackValue);
  return hit;
}

Hit BrushController::Touched() const {
  const Vec3 half = Object().Scale() * BoundSize * 0.5f;
  const auto under =
      Physics::OverlapBox(Position(), half, Object().Rotation(), QXFight::WillRayForBrush(Object().Layer()));
  // An overlap has no contact point, so the brush's own position serves. Only the first collider
  // found is hurt.
  return under.empty() ? Hit() : Hit{.collider = under[0].Get(), .point = Position()};
}

void BrushHarm::OnFrame() {
  constexpr float Rate = 30, Rounding = 0.01f;
  due += Time::Delta() * Rate;
  // At 60 frames a second each frame adds 0.5, so every second one yields a touch. Rounding lets a
  // sum of 0.995 count as 1; due then drops to -0.005, so no touch is gained over time.
  const float touches = std::floor(due + Rounding);
  due -= touches;
  // Comes after due was reduced, so time without a skill does not pile up into one big hit.
  if (touches < 1 || !pcm || !pcm->attackSkill) return;
  const Hit hit = Touched();
  if (!hit || (GameCache::RoomInfo->IsDaLuanDouMode() && CheckHurtSelf(*hit.collider, pcm))) return;
  BulletInfo stroke;
  stroke.PCM = pcm;
  stroke.SkillInfo = &pcm->attackSkill->Data2;
  stroke.AttackUserID = pcm->PlayerInfo->UserId;
  stroke.AttackRace = Race::人;
  HitOther(*hit.collider, stroke, stroke.SkillInfo->AttackValue * touches, hit.point);
  if (pcm->PlayerInfo->IsMain() && LiveForEver::CameraFlow) LiveForEver::CameraFlow->NormalShake(0.25f, 0.2f);
}
