// Rays, sweeps and overlaps against everything solid in the scene. Layers and moved objects count at once.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class Collider;
class SceneObject;

using LayerMask = uint32_t;
inline constexpr LayerMask AllLayers = ~0u;
constexpr LayerMask Layer(int layer) { return 1u << layer; }

struct Hit {
  Collider* collider = nullptr;  // valid until the end of the function that asked
  Vec3 point{0};
  Vec3 normal{0};  // unit length, away from the surface
  float distance = 0;
  int triangle = -1;  // of a mesh collider: entries 3n..3n+2 of the mesh's own index list

  explicit operator bool() const { return collider != nullptr; }
  SceneObject& Object() const;
};

enum class Triggers : uint8_t { Ignore, Include };

class Physics {
 public:
  // The nearest hit. Back faces and shapes that hold the origin are never hit.
  static Hit Ray(Vec3 origin, Vec3 direction, float length, LayerMask mask = AllLayers,
                 Triggers triggers = Triggers::Ignore);
  // The point is where the ball touches, the distance how far its centre gets.
  static Hit SphereSweep(Vec3 origin, float radius, Vec3 direction, float length, LayerMask mask = AllLayers);
  // Nearest first.
  static std::vector<Ref<Collider>> OverlapSphere(Vec3 centre, float radius, LayerMask mask = AllLayers,
                                                  Triggers triggers = Triggers::Ignore);
  static std::vector<Ref<Collider>> OverlapBox(Vec3 centre, Vec3 halfSize, Quat rotation, LayerMask mask = AllLayers,
                                               Triggers triggers = Triggers::Ignore);

  // Whether bodies of two layers meet. All do at first.
  static void SetLayersMeet(int a, int b, bool meet);
  static bool LayersMeet(int a, int b);
  // A pair that passes through each other, with all that is below them: a bomb and its thrower.
  static void SetPairIgnored(Ref<SceneObject> a, Ref<SceneObject> b, bool ignored = true);

  // Scene objects with colliders tell of each change of their place.
  static void Moved(SceneObject& object);
};
