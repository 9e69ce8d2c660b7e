/*
 * Launches an ink drop and flies it until it meets something. Leave sets owner, speed and straight
 * time on a shown effect, and OnFrame uses them up: straight flight first, then drag and fall. A
 * hit paints if the owner still exists, and ends the drop either way.
 */
#include "fight/harm/InkLeakageController.h"

#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/paint/QXFight.h"
#include "fight/paint/QXFightRange.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<InkLeakageController> registered;

void InkLeakageController::Leave(PlayerControllerManager& fighter, Vec3 from, Vec3 endPos, float flySpeed) {
  constexpr float Straight = 0.6f;  // of its way
  const Colour colour = fighter.PlayerInfo->SelfTrueColor();
  const Ref<SceneObject> shown =
      EffectRecoveryManager::ShowAt(from, EffectRecoveryManager::GetEffectGameObject("InkLeakage", colour));
  const Ref<InkLeakageController> drop = shown ? shown->Get<InkLeakageController>() : nullptr;
  if (!drop) return;
  QXFight::SetEffectObjectLayer(*shown, fighter.PlayerInfo->UserId);
  drop->owner = fighter;
  drop->speed = Normalise(endPos - from) * flySpeed;
  drop->downSp = 0;
  // Ten units at speed 20 give 0.6 * 10 / 20 = 0.3 seconds of straight flight. Without speed it
  // falls at once, and nothing is divided by zero.
  drop->time = flySpeed > 0 ? Straight * glm::distance(from, endPos) / flySpeed : 0;
}

void InkLeakageController::OnFrame() {
  constexpr float Weight = 50, FastestFall = 27, Keeps = 0.6f;
  const float frame = Time::Delta();
  time -= frame;
  if (time <= 0) {
    speed *= PerFrame(Keeps, frame);
    // Kept apart from `speed`, so the drag does not slow the fall. The cap of 27 is reached after
    // 0.54 seconds.
    downSp = std::min(downSp + Weight * frame, FastestFall);
  }
  const Vec3 step = (speed - Up * downSp) * frame;
  // Cast from the old position over the whole step, so nothing thin is skipped between two frames.
  const Hit hit = Physics::Ray(Position(), step, glm::length(step), QXFight::WillRayForEffect(Object().Layer()));
  Object().SetPosition(Position() + step);
  // A zero step has no direction to turn to.
  if (step != Vec3(0)) Object().SetRotation(LookRotation(step));
  if (!hit || CheckHurtSelf(*hit.collider, owner)) return;
  if (owner) {
    QXFightRange::ShowNoPaintEff(hit.normal, hit.point, owner->PlayerInfo->SelfTrueColor(), nullptr);
    QXFightRange::DrawInkLeakage(hit.point, *owner->PlayerInfo);
  }
  Object().SetActive(false);
}
