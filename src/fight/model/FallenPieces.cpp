/*
 * Turns worn parts into loose copies that are thrown aside, lie and sink. DropPieces strips and
 * shows each copy through Piece, looks up its landing place with GroundAt, and starts flight,
 * turn, sinking and removal in one go, so the caller has nothing to update afterwards.
 */
#include "fight/model/FallenPieces.h"

#include "core/SettingUtil.h"
#include "engine/anim/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/model/WeaponEventController.h"

namespace {

constexpr float Flight = 0.55f, High = 0.8f;  // seconds; of the way
constexpr float Sinks = 2, Deep = 0.6f;       // seconds; how far

Vec3 GroundAt(Vec3 place) {
  // The ray starts 1 above the place and is 6 long, so it finds ground down to 5 below it.
  const Hit ground = Physics::Ray(place + Up, -Up, 6, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
  return ground ? ground.point + Up * 0.1f : place - Up;
}

Ref<SceneObject> Piece(const SceneObject& worn) {
  const Ref<SceneObject> piece = SceneObject::Copy(worn);
  // Without this the copy would bring the roller's own per-frame behaviour along.
  if (const auto roller = piece->Get<WeaponEventController>()) piece->Remove(*roller);
  if (const auto moves = piece->Get<Animator>()) piece->Remove(*moves);
  piece->Place(worn.Position(), worn.Rotation());
  piece->SetLocalScale(worn.Scale());
  piece->SetActive(true);
  for (const Ref<Visual>& part : piece->AllBelow<Visual>()) part->visible = true;  // he may have been an ink-fish
  return piece;
}

}  // namespace

std::vector<Ref<SceneObject>> DropPieces(const std::vector<Ref<SceneObject>>& worn, float far, float stay) {
  std::vector<Ref<SceneObject>> pieces;
  for (const Ref<SceneObject>& part : worn) {
    // Empty entries are skipped, so the result can be shorter than the input and indices need not
    // match.
    if (!part) continue;
    const Ref<SceneObject> piece = pieces.emplace_back(Piece(*part));
    const Vec3 from = piece->Position();
    const Vec3 aside = Euler({0, Random::Range(0.0f, 360.0f), 0}) * Forward * Random::Range(0.4f, 1.0f) * far;
    const Vec3 end = GroundAt(from + aside);
    Tween::Along(piece, {Lerp(from, end, 0.4f) + Up * High * far, end}, Flight).Ease(Linear);
    Tween::RotateLocal(piece, {90, Random::Range(0.0f, 360.0f), 0}, Flight);
    // With a stay of 5 the delay is 5 - 2 - 0.55 = 2.45 seconds; a stay under 2.55 would make it
    // negative.
    Tween::Move(piece, end - Up * Deep, Sinks).Delay(stay - Sinks - Flight);
    piece->Destroy(stay);
  }
  return pieces;
}
