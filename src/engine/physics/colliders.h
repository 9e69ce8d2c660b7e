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
  Vec3 normal;   // from the touched surface toward this object
  bool trigger;  // one of the two is a trigger: nothing was stopped
  SceneObject& Object() const;
};

// A disabled one, and one that is scaled to nothing, is not there. An object's own parts never meet each other.
class Collider : public Component {
 public:
  struct Shape;
  // Stops nothing, and reports what moves inside it; when it moves itself, everything inside it.
  bool trigger = false;
  Vec3 centre{0};

  void SetTrigger(bool trigger);
  void SetCentre(Vec3 centre);
  Rectangle Footprint() const;  // on the ground plane
  void Bounds(Vec3& min, Vec3& max) const;
  Vec3 ClosestPoint(Vec3 point) const;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  Collider();
  ~Collider() override;
  FIELDS(trigger, centre)

 protected:
  friend class Physics;
  friend class PhysicsWorld;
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
  std::shared_ptr<Mesh> mesh;  // none: the one that its object shows
  bool convex = false;         // what flies, and triggers, are so anyway
  void SetMesh(std::shared_ptr<Mesh> mesh, bool convex = false);
  void OnEnabled() override;
  FIELDS_AFTER(Collider, mesh, convex)

 protected:
  std::unique_ptr<Shape> MakeShape() const override;
};

// Lets its object fly and fall, in the shape of the object's first collider. Mass 1. Code may place and turn the object
// on its way: it keeps its velocity. New settings count from the next step on.
class Body : public Component {
 public:
  bool gravity = true;      // 15 units per second, each second
  bool moved = false;       // placed by code instead of by forces; pushes others
  bool continuous = false;  // for fast small things

  Vec3 Velocity() const;
  void SetVelocity(Vec3 velocity);

  void OnEnabled() override;
  void OnDisabled() override;
  Body();
  ~Body() override;
  FIELDS(gravity, moved, continuous)

 private:
  friend class PhysicsWorld;
  struct State;
  std::unique_ptr<State> state;
  Vec3 start{0};  // the velocity for when it is switched on
};

// An upright capsule whose origin is its feet, whatever way its object turns. It moves only by Move, is hit by rays
// like any collider, and keeps a small gap above the floor, so that rays from the feet hit that. On a moving platform
// it rides. Switched off, it stays where it is put.
class CharacterBody : public Collider {
 public:
  float radius = 0.5f, height = 2;  // a ball when it is lower than wide
  float slopeLimit = 45;            // degrees, 0..90: on what is steeper it slides down
  float stepHeight = 0.3f;

  // Slides along what it meets, at once, without a gravity of its own. Walking down a slope or a step it stays on the
  // ground. What it touched is told as contacts.
  void Move(Vec3 displacement);
  bool Grounded() const { return grounded; }  // after the last Move something carried it
  bool HitSides() const { return hitSides; }
  bool HitAbove() const { return hitAbove; }
  Vec3 Velocity() const { return velocity; }  // what the last Move really covered, per second
  // Growing in place pushes up first, at the next Move.
  void SetMeasures(float height, Vec3 centre);
  void SetRadius(float radius);
  void Teleport(Vec3 position);

  CharacterBody() { centre = {0, 1, 0}; }
  void OnEnabled() override;
  void OnDisabled() override;
  FIELDS_AFTER(Collider, radius, height, slopeLimit, stepHeight)

 protected:
  std::unique_ptr<Shape> MakeShape() const override;

 private:
  friend class PhysicsWorld;
  void Ride();
  void StandOn(SceneObject* platform);

  bool grounded = false, hitSides = false, hitAbove = false;
  Vec3 velocity{0};
  uint32_t movedAfter = 0;  // so many steps of the solver
  // Where it stands on what carries it, as of that one's place then.
  Ref<SceneObject> carrier;
  uint32_t carrierPlace = 0;
  Vec3 foothold{0}, standing{0};
  float carrierHeading = 0;
};
