// Shapes that can be hit, bodies that fly, and the body that walks.
#pragma once

#include <memory>

#include "engine/physics/physics.h"
#include "engine/scene/component.h"

struct Mesh;

// What a contact callback learns.
struct Contact {
  Collider* other;  // valid until the callback returns
  Vec3 point;
  Vec3 normal;  // from the touched surface toward this object
  bool trigger;
  SceneObject& Object() const;
};

class Collider : public Component {
 public:
  bool trigger = false;  // reports contacts, stops nothing
  Vec3 centre{0};

  void SetTrigger(bool trigger);
  void SetCentre(Vec3 centre);
  Rectangle Footprint() const;  // on the ground plane
  void Bounds(Vec3& min, Vec3& max) const;
  Vec3 ClosestPoint(Vec3 point) const;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  ~Collider() override;
  FIELDS(trigger, centre)

 protected:
  friend class Physics;
  friend class PhysicsWorld;
  friend class Body;
  struct Shape;
  virtual std::unique_ptr<Shape> MakeShape() const = 0;
  void Rebuild();  // after a change of its measures
  std::unique_ptr<Shape> shape;
};

class BoxCollider : public Collider {
 public:
  Vec3 size{1};
  void SetSize(Vec3 size);
  FIELDS_AFTER(Collider, size)

 protected:
  std::unique_ptr<Shape> MakeShape() const override;
};

class SphereCollider : public Collider {
 public:
  float radius = 0.5f;
  void SetRadius(float radius);
  FIELDS_AFTER(Collider, radius)

 protected:
  std::unique_ptr<Shape> MakeShape() const override;
};

class CapsuleCollider : public Collider {
 public:
  float radius = 0.5f, height = 2;
  int axis = 1;  // 0 x, 1 y, 2 z
  void SetMeasures(float radius, float height, int axis = 1);
  FIELDS_AFTER(Collider, radius, height, axis)

 protected:
  std::unique_ptr<Shape> MakeShape() const override;
};

class MeshCollider : public Collider {
 public:
  std::shared_ptr<Mesh> mesh;
  bool convex = false;  // needed for bodies that fly
  void SetMesh(std::shared_ptr<Mesh> mesh, bool convex = false);
  FIELDS_AFTER(Collider, mesh, convex)

 protected:
  std::unique_ptr<Shape> MakeShape() const override;
};

// Lets an object with a collider fly and fall. Mass 1.
class Body : public Component {
 public:
  bool gravity = true;
  bool moved = false;       // placed by code instead of by forces; pushes others
  bool continuous = false;  // for fast small things

  Vec3 Velocity() const;
  void SetVelocity(Vec3 velocity);
  void SetGravity(bool gravity);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  ~Body() override;
  FIELDS(gravity, moved, continuous)

 private:
  friend class PhysicsWorld;
  struct State;
  std::unique_ptr<State> state;
};

// An upright capsule whose origin is its feet. It moves only by Move and is hit by rays like any collider.
class CharacterBody : public Collider {
 public:
  float radius = 0.5f, height = 2;
  float slopeLimit = 45;  // degrees, 0..90
  float stepHeight = 0.3f;

  // Slides along what it meets, at once, without a gravity of its own.
  void Move(Vec3 displacement);
  bool Grounded() const { return grounded; }  // the last Move touched something below
  bool HitSides() const { return hitSides; }
  bool HitAbove() const { return hitAbove; }
  Vec3 Velocity() const { return velocity; }  // what the last Move really covered, per second
  // Growing in place pushes up first.
  void SetMeasures(float height, Vec3 centre);
  void Teleport(Vec3 position);
  FIELDS_AFTER(Collider, radius, height, slopeLimit, stepHeight)

 protected:
  std::unique_ptr<Shape> MakeShape() const override;

 private:
  bool grounded = false, hitSides = false, hitAbove = false;
  Vec3 velocity{0};
};
