/*
 * Answers rays, ball sweeps and overlap questions from the colliders that PhysicsWorld holds. A
 * ray refreshes the world, walks the broadphase's trees itself and asks the shapes it reaches, and
 * each hit shortens the search. Sweeps and overlaps gather what lies in a box with InBox and then
 * measure exactly, the sweep against pieces relative to its start, the overlaps by distances
 * between convex shapes. Ray and SphereSweep keep static scratch lists, so they must not run on
 * two threads at once or inside themselves.
 */
#include "engine/physics/physics.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include "engine/physics/world.h"

static bool Counts(const Collider& collider, LayerMask mask, Triggers triggers) {
  return (triggers == Triggers::Include || !collider.trigger) && (mask >> collider.Object().Layer() & 1);
}

SceneObject& Hit::Object() const {
  if (!collider) ThrowMissing("Hit::Object");
  return collider->Object();
}

namespace {

// Where a ray enters a box and leaves it again, by its length.
struct BoxRay {
  BoxRay(Vec3 origin, Vec3 direction) : origin(origin) {
    // Not infinity: an origin exactly on a face would give 0 * infinity, which is no number, while
    // 0 * 1e18 stays 0. A ray beside the box still misses, as both products become huge with the
    // same sign.
    for (int i = 0; i < 3; ++i) inverse[i] = direction[i] == 0 ? 1e18f : 1 / direction[i];
  }
  std::pair<float, float> Through(const btVector3& min, const btVector3& max, float length) const {
    float enter = 0, leave = length;
    for (int i = 0; i < 3; ++i) {
      // Per axis the nearer face can only raise enter and the farther only lower leave. Along x
      // from 0 with length 10, a box from 4 to 6 gives 4 and 6; with length 3 it gives 4 and 3,
      // and enter beyond leave means a miss.
      const float a = (min[i] - origin[i]) * inverse[i], b = (max[i] - origin[i]) * inverse[i];
      enter = std::max(enter, std::min(a, b));
      leave = std::min(leave, std::max(a, b));
    }
    return {enter, leave};
  }
  Vec3 origin, inverse;
};

}  // namespace

Hit Physics::Ray(Vec3 origin, Vec3 direction, float length, LayerMask mask, Triggers triggers) {
  direction = Normalise(direction);
  if (direction == Vec3(0) || !(length > 0)) return {};
  PhysicsWorld& world = PhysicsWorld::Get();
  world.Refresh();
  const BoxRay ray(origin, direction);
  RayHit nearest{length};
  Collider* collider = nullptr;
  const auto look = [&](const btBroadphaseProxy& proxy) {
    Collider* const candidate = PhysicsWorld::Of(static_cast<btCollisionObject*>(proxy.m_clientObject));
    if (!candidate || !Counts(*candidate, mask, triggers)) return;
    // Long rays are cut to the box: that keeps the numbers small, and the hit exact.
    const auto [enter, leave] = ray.Through(proxy.m_aabbMin, proxy.m_aabbMax, nearest.distance);
    if (enter > leave) return;
    // The slack of 0.1 keeps a hit on the box's far side from being lost to rounding: a ray 1000
    // long that leaves the box at 12 is searched up to 12.1.
    RayHit hit{std::min(nearest.distance, leave + 0.1f)};
    if (candidate->shape->Ray(origin, direction, hit)) nearest = hit, collider = candidate;
  };
  // The nearer half of each box first: what lies behind a hit isn't looked at.
  struct Box {
    const btDbvtNode* node;
    float enter;
  };
  static std::vector<Box> open;
  const auto add = [&](const btDbvtNode* node) {
    const auto [enter, leave] = ray.Through(node->volume.Mins(), node->volume.Maxs(), nearest.distance);
    if (enter <= leave) open.push_back({node, enter});
  };
  for (const btDbvt& tree : world.broadphase.m_sets) {
    if (tree.m_root) add(tree.m_root);
    while (!open.empty()) {
      const Box box = open.back();
      open.pop_back();
      if (box.enter > nearest.distance) continue;
      // Tested before the children are read: in the solver's node, data and childs share the same
      // memory.
      if (box.node->isleaf()) {
        look(*static_cast<const btBroadphaseProxy*>(box.node->data));
        continue;
      }
      const size_t before = open.size();
      for (const btDbvtNode* child : box.node->childs) add(child);
      // The last one in is the first one out, so the nearer child goes on top: entered at 2 and 5,
      // they are stored as 5, 2.
      if (open.size() == before + 2 && open[before].enter < open[before + 1].enter)
        std::swap(open[before], open[before + 1]);
    }
  }
  if (!collider) return {};
  return {collider, origin + direction * nearest.distance, nearest.normal, nearest.distance, nearest.triangle};
}

Hit Physics::SphereSweep(Vec3 origin, float radius, Vec3 direction, float length, LayerMask mask) {
  // In stretches, so that a long way doesn't gather half the map.
  constexpr float Stretch = 4;
  direction = Normalise(direction);
  static std::vector<Piece> pieces;
  for (float done = 0; done < length; done += Stretch) {
    const Vec3 start = origin + direction * done, way = direction * std::min(Stretch, length - done);
    const Vec3 min = glm::min(way, Vec3(0)) - radius, max = glm::max(way, Vec3(0)) + radius;
    pieces.clear();
    PhysicsWorld::Get().InBox(start + min, start + max, [&](Collider& collider) {
      if (!Counts(collider, mask, Triggers::Ignore)) return;
      const size_t first = pieces.size();
      collider.shape->AddPieces(start, min, max, pieces);
      // Shapes leave the collider of a piece blank, so the new ones are marked here for the hit to
      // name it.
      for (size_t i = first; i < pieces.size(); ++i) pieces[i].collider = &collider;
    });
    // What the ball overlaps by more than 0.001 at the start can't stop it: with radius 0.5,
    // pieces nearer than 0.499 go. Of a mesh this drops single triangles, not the whole collider.
    std::erase_if(pieces, [&](const Piece& piece) { return Measure({}, piece).distance < radius - 1e-3f; });
    if (const Stop stop = Sweep({}, radius, way, pieces); stop.piece) {
      const Vec3 centre = start + way * stop.fraction;
      return {stop.piece->collider, centre - stop.normal * radius, stop.normal, done + glm::length(way) * stop.fraction,
              stop.piece->triangle};
    }
  }
  return {};
}

// The gap has distance 0 when the two overlap, and stays as it was made when the collider has no
// solid or lies beyond range.
Gap Between(const btConvexShape& shape, const btTransform& place, const Collider& collider, float range) {
  Gap gap;
  const auto try_ = [&](const btConvexShape& other, const btTransform& otherPlace) {
    btGjkEpaSolver2::sResults result;
    const btVector3 guess = place.getOrigin() - otherPlace.getOrigin();
    if (!btGjkEpaSolver2::Distance(&shape, place, &other, otherPlace, guess, result)) {
      gap = {0, FromSolver(place.getOrigin())};
      return;
    }
    // The solver measures to cores; a margin lies round each.
    const float distance = result.distance - shape.getMargin() - other.getMargin();
    if (distance >= gap.distance || distance > range) return;
    const btVector3 toward = (result.witnesses[0] - result.witnesses[1]) / std::max(result.distance, 1e-6f);
    gap = {std::max(0.0f, distance), FromSolver(result.witnesses[1] + toward * other.getMargin())};
  };
  const Collider::Shape& target = PhysicsWorld::ShapeOf(collider);
  if (!target.solid) return gap;
  if (target.solid->isConvex()) {
    try_(static_cast<const btConvexShape&>(*target.solid), ToSolver(target.position, target.rotation));
    return gap;
  }
  btVector3 min, max;
  shape.getAabb(place, min, max);
  const Vec3 origin = FromSolver(place.getOrigin());
  // The solver measures convex shapes only, so a mesh is taken apart into the triangles near the
  // shape, each without a margin.
  std::vector<Piece> pieces;
  target.AddPieces(origin, FromSolver(min) - origin - range, FromSolver(max) - origin + range, pieces);
  for (const Piece& piece : pieces) {
    btTriangleShape triangle(ToSolver(piece.a), ToSolver(piece.b), ToSolver(piece.c));
    triangle.setMargin(0);
    try_(triangle, btTransform(btQuaternion::getIdentity(), ToSolver(origin)));
    if (gap.distance == 0) break;
  }
  return gap;
}

static std::vector<Ref<Collider>> Overlap(const btConvexShape& shape, const btTransform& place, LayerMask mask,
                                          Triggers triggers) {
  struct Found {
    float distance, toMiddle;
    Collider* collider;
  };
  std::vector<Found> found;
  btVector3 min, max;
  shape.getAabb(place, min, max);
  // How near a collider comes to the middle decides the order.
  btSphereShape middle(0);
  PhysicsWorld::Get().InBox(FromSolver(min), FromSolver(max), [&](Collider& collider) {
    if (!Counts(collider, mask, triggers) || Between(shape, place, collider).distance > 0) return;
    // An overlapping collider can't be farther from the middle than the diagonal, so this range is
    // enough. Colliders that hold the middle get 0 alike, and the distance to their own position
    // then decides.
    const float reach = (max - min).length();
    found.push_back({Between(middle, place, collider, reach).distance,
                     glm::distance(PhysicsWorld::ShapeOf(collider).position, FromSolver(place.getOrigin())),
                     &collider});
  });
  std::sort(found.begin(), found.end(), [](const Found& a, const Found& b) {
    return std::tie(a.distance, a.toMiddle) < std::tie(b.distance, b.toMiddle);
  });
  std::vector<Ref<Collider>> colliders;
  for (const Found& one : found) colliders.emplace_back(one.collider);
  return colliders;
}

std::vector<Ref<Collider>> Physics::OverlapSphere(Vec3 centre, float radius, LayerMask mask, Triggers triggers) {
  return Overlap(btSphereShape(radius), ToSolver(centre, Quat(1, 0, 0, 0)), mask, triggers);
}

std::vector<Ref<Collider>> Physics::OverlapBox(Vec3 centre, Vec3 halfSize, Quat rotation, LayerMask mask,
                                               Triggers triggers) {
  return Overlap(btBoxShape(ToSolver(halfSize)), ToSolver(centre, rotation), mask, triggers);
}

void Physics::SetLayersMeet(int a, int b, bool meet) {
  auto& meets = PhysicsWorld::Get().meets;
  // Both rows are written, so that LayersMeet needs to read only one: with 2 and 5, row 2 gets bit
  // 5 and row 5 bit 2.
  for (const auto [one, other] : {std::pair(a, b), std::pair(b, a)}) {
    LayerMask& row = meets.at(static_cast<size_t>(one));
    row = meet ? row | Layer(other) : row & ~Layer(other);
  }
}

bool Physics::LayersMeet(int a, int b) { return PhysicsWorld::Get().meets.at(static_cast<size_t>(a)) & Layer(b); }

void Physics::SetPairIgnored(Ref<SceneObject> a, Ref<SceneObject> b, bool ignored) {
  PhysicsWorld::Get().SetPairIgnored(a, b, ignored);
}
