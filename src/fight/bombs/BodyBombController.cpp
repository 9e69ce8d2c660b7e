/*
 * Readies bombs that leave the hand at a small size and settles how their harm fades with
 * distance. Sending one off scales it up to 1.5 within half a second while it already flies. When
 * it bursts, each kind turns a victim's distance into harm by its own formula.
 */
#include "fight/bombs/BodyBombController.h"

#include "core/Debuger.h"
#include "engine/scene/tween.h"

class BiologicalBombController : public BodyBombController {
 protected:
  float HarmAt(float distance) const override;
};

static const RegisterComponent<FearBombController> registered;
static const RegisterComponent<BiologicalBombController> registeredBiological;

void BodyBombController::SetPlaceObjTrans() {
  Object().SetLocalPosition(Vec3(0));
  Object().SetLocalEuler(Vec3(0));
  Object().SetLocalScale(1);
}

void BodyBombController::InitWithBombInfo(const BulletInfo& bomb, Ref<AudioSource> sound) {
  BaseBombController::InitWithBombInfo(bomb, sound);
  Tween::Scale(Object(), 1.5f, 0.5f);
  Fly(Position(), row.Distance);
}

// Harm drops in whole steps: with a CAttackValue of 100 and a DamageReduce of 10, a distance of
// 2.9 counts as 2 and gives 80.
float BiologicalBombController::HarmAt(float distance) const {
  return row.CAttackValue - std::trunc(distance) * row.DamageReduce;
}

// Fear

void FearBombController::SetPlaceObjTransForDts() {
  Object().SetLocalPosition({-0.083f, -0.042f, -0.148f});
  Object().SetLocalEuler({88.552f, 0.001f, 0.001f});
  Object().SetLocalScale(0.5f);
}

// Fades evenly towards the rim: 100 with a DamageRadius of 4 leaves 75 at a distance of 1.
float FearBombController::HarmAt(float distance) const { return row.CAttackValue * (1 - distance / row.DamageRadius); }

// Who is only just reached isn't hurt, but frightened all the same.
void FearBombController::Strike(Collider& touched) {
  Debuger::Log("手雷砸到东西了 ： {}", touched.Object().Name());
  HitOther(touched, bombInfo, HarmOn(touched), Position());
  AddBuffs(touched);
}
