/*
 * Throws grenades with the flight they inherit and decides how soon they burst once they touch
 * something. InitWithBombInfo starts the flight, OnCollision sets the fuse, and the liquid bomb's
 * OnFixedStep brakes it just above the floor. The variants differ in the range they give to Fly
 * and in how they sit as placed objects.
 */
#include "fight/bombs/LiquidBombController.h"

#include "core/SettingUtil.h"
#include "engine/base/clock.h"
#include "fight/skills/SkillMessage.h"

static const RegisterComponent<ThrowCollider> registered;
static const RegisterComponent<LiquidBombController> registeredLiquid;
static const RegisterComponent<KonckPersonBombController> registeredKnock;

void ThrowCollider::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  Fly(bomb.SkillMsg->StartPos, row.AttackDistance);
}

// A fuse of 0 bursts it on the spot; otherwise QianyaoTime runs from the touch, not from the
// throw.
void ThrowCollider::OnCollision(const Contact& contact) { Land(IsBombImmediately(contact) ? 0 : row.QianyaoTime); }

void LiquidBombController::SetPlaceObjTransForDts() {
  Object().SetLocalPosition({-0.062f, -0.095f, -0.073f});
  Object().SetLocalEuler({13.105f, -77.22401f, -56.995f});
  Object().SetLocalScale(0.5f);
}

void LiquidBombController::OnFixedStep() {
  ThrowCollider::OnFixedStep();
  const Ref<Body> flight = cloneRigidbody();
  if (!flight->Enabled()) return;
  const Vec3 velocity = flight->Velocity();
  const float step = glm::length(velocity) * Time::FixedDelta;
  // Scales the speed so that one step covers 80% of the gap: with a step of 0.5 and the floor 0.25
  // away the factor is 0.4, and the bomb moves 0.2.
  if (const Hit floor = Physics::Ray(Position(), velocity, step, SettingUtil::floorRayLayer))
    flight->SetVelocity(velocity * (floor.distance * 0.8f / step));
}

void KonckPersonBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  // Passes over ThrowCollider's version, which would already start a flight with the row's
  // distance.
  BaseBombController::InitWithBombInfo(bomb, sound);
  Fly(bomb.SkillMsg->StartPos, glm::distance(bomb.SkillMsg->StartPos, bomb.SkillMsg->EndPos));
}

void KonckPersonBombController::SetPlaceObjTransForDts() {
  Object().SetLocalPosition({0, -0.3f, 0});
  Object().SetLocalEuler(Vec3(0));
  Object().SetLocalScale(0.4f);
}
