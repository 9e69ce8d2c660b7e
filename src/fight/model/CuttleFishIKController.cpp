/*
 * Bends the feet of an ink-fish to the slope it stands on. OnStarted gives each foot a chain and a
 * target; after a move on the ground, OnFrame has the slope under each foot sorted into five
 * kinds, which choose the targets' places. Index 0 is the left foot and 1 the right.
 */
#include "fight/model/CuttleFishIKController.h"

#include "core/SettingUtil.h"
#include "engine/anim/limbs.h"
#include "engine/physics/physics.h"
#include "engine/scene/object.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/RPCPlayerManager.h"

static const RegisterComponent<CuttleFishIKController> registered;

void CuttleFishIKController::OnStarted() {
  const Ref<SceneObject> tips[] = {leftFootObj, rightFootObj};
  for (int i = 0; i < 2; ++i) {
    feet[i] = Object().Add<Chain>();
    feet[i]->tip = tips[i];
    feet[i]->length = 1;
    feet[i]->weight = 0;
    // The target hangs two levels above the tip, and the places set later are relative to that
    // node.
    feet[i]->target = SceneObject::Make(i ? "rightFootObj" : "leftFootObj", tips[i]->Parent()->Parent());
  }
}

// By the slope of what lies below a point ahead of the foot.
CuttleFishIKController::StayType CuttleFishIKController::GetHitPos(float side) const {
  const SceneObject& fish = Object();
  const Vec3 from = fish.Position() + fish.RightAxis() * side + (fish.UpAxis() + fish.ForwardAxis()) * 0.5f;
  Hit ground = Physics::Ray(from, -fish.UpAxis(), 1, SettingUtil::floorRayLayer);
  // The second layer is tried only where the first has nothing within reach. If both miss, the
  // foot hangs lowest.
  if (!ground) ground = Physics::Ray(from, -fish.UpAxis(), 1, SettingUtil::taiziRayLayer);
  if (!ground) return 最下;
  // Level ground gives 90 degrees, a wall ahead 0. A ramp rising at 45 gives 45, which is 中上.
  const float angle = Angle(ground.normal, -fish.ForwardAxis());
  return angle > 150 ? 最下 : angle > 120 ? 中下 : angle > 60 ? 地面 : angle > 30 ? 中上 : 最上;
}

void CuttleFishIKController::SetIKEnable(bool ikEnable) {
  for (const Ref<Chain>& foot : feet)
    if (foot) foot->SetEnabled(ikEnable);
}

void CuttleFishIKController::UpdatePosOfTarget() {
  constexpr float Aside = 0.15f, Half = 0.5f;
  constexpr Vec3 Places[] = {{0.13f, 0.12f, 0.22f},
                             {0.13f, 0.02f, 0.27f},
                             {0.13f, -0.1f, 0.28f},
                             {0.13f, -0.2f, 0.25f},
                             {0.13f, -0.26f, 0.16f}};  // by how it stands
  const StayType stays[] = {GetHitPos(-Aside), GetHitPos(Aside)};
  const bool isLevel = stays[0] == 地面 && stays[1] == 地面;
  for (int i = 0; i < 2; ++i) {
    // The table is for the right foot; the left one mirrors x.
    feet[i]->target->SetLocalPosition(Places[stays[i]] * Vec3(i ? 1 : -1, 1, 1));
    // On level ground the animation alone moves the feet. One foot on a slope is enough to bend
    // both by half.
    feet[i]->weight = isLevel ? 0 : Half;
  }
}

void CuttleFishIKController::OnFrame() {
  const Ref<PlayerControllerManager> fighter = Object().GetAbove<PlayerControllerManager>();
  if (!fighter || !IsIKOpen) return;
  // A fish that stays still keeps its last targets, which saves the rays.
  const bool moved = lastPos != Position() || lastQua != Object().Rotation();
  lastPos = Position();
  lastQua = Object().Rotation();
  if (!fighter->rpcPlayerManager->isGrounded()) {
    for (const Ref<Chain>& foot : feet) foot->weight = 0;
    return;
  }
  if (moved) UpdatePosOfTarget();
}
