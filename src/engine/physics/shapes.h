// What colliders are made of. Only the physics module includes this: it brings the solver's headers.
#pragma once

#include <btBulletDynamicsCommon.h>

#include "engine/physics/colliders.h"
#include "engine/physics/sweep.h"

// The solver's formulas hold in a left-handed frame as well as in a right-handed one, so numbers cross as they are, and
// a triangle's front stays its front.
inline btVector3 ToSolver(Vec3 v) { return {v.x, v.y, v.z}; }
inline btTransform ToSolver(Vec3 position, Quat turn) {
  return btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), ToSolver(position));
}
inline Vec3 FromSolver(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quat FromSolver(const btQuaternion& q) { return Quat(q.w(), q.x(), q.y(), q.z()); }

struct RayHit {
  float distance;  // what is farther is no hit
  Vec3 normal{0};
  int triangle = -1;
};

struct Collider::Shape {
  explicit Shape(const Collider& owner) : centre(owner.centre) {}
  virtual ~Shape() = default;

  // Takes over the object's place; true when its scale is another one.
  virtual bool Follow(const SceneObject& object);
  // The solver's shape at the present scale. `flying`: for a body, which needs a closed one.
  virtual std::unique_ptr<btCollisionShape> MakeSolid(bool flying) const = 0;
  // False when there is no hit before `hit.distance`.
  virtual bool Ray(Vec3 origin, Vec3 direction, RayHit& hit) const = 0;
  // Adds the parts that reach into a box, all relative to `origin`.
  virtual void AddPieces(Vec3 origin, Vec3 min, Vec3 max, std::vector<Piece>& pieces) const = 0;

  Vec3 centre;
  Vec3 position{0}, scale{0};
  Quat rotation{1, 0, 0, 0};

  std::unique_ptr<btCollisionShape> solid;    // null when it is scaled to nothing
  std::unique_ptr<btCollisionObject> placed;  // unless a body carries it
  Body* body = nullptr;
  bool mobile = false;  // a trigger tells of what moves, and a moving one of everything
};

// An upright or lying capsule, or a ball.
struct RoundShape : Collider::Shape {
  RoundShape(const Collider& owner, float radius, float height, int axis, bool upright = false);
  bool Follow(const SceneObject& object) override;
  std::unique_ptr<btCollisionShape> MakeSolid(bool flying) const override;
  bool Ray(Vec3 origin, Vec3 direction, RayHit& hit) const override;
  void AddPieces(Vec3 origin, Vec3 min, Vec3 max, std::vector<Piece>& pieces) const override;
  float Radius() const;  // in the world
  Vec3 HalfAxis() const;

  float radius, height;
  int axis;
  bool upright;  // whatever way its object turns
};

struct BoxShape : Collider::Shape {
  BoxShape(const Collider& owner, Vec3 size) : Shape(owner), half(size * 0.5f) {}
  std::unique_ptr<btCollisionShape> MakeSolid(bool flying) const override;
  bool Ray(Vec3 origin, Vec3 direction, RayHit& hit) const override;
  void AddPieces(Vec3 origin, Vec3 min, Vec3 max, std::vector<Piece>& pieces) const override;

  Vec3 half;
};

// The search tree over a mesh's triangles; colliders with the same mesh share it.
struct MeshTree;

struct MeshShape : Collider::Shape {
  MeshShape(const Collider& owner, std::shared_ptr<Mesh> mesh, bool convex);
  bool Follow(const SceneObject& object) override;
  std::unique_ptr<btCollisionShape> MakeSolid(bool flying) const override;
  bool Ray(Vec3 origin, Vec3 direction, RayHit& hit) const override;
  void AddPieces(Vec3 origin, Vec3 min, Vec3 max, std::vector<Piece>& pieces) const override;

  std::shared_ptr<MeshTree> tree;
  bool convex;
  Mat4 toWorld{1}, toMesh{1};
};
