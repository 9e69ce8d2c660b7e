/*
 * Ties colliders and bodies to the PhysicsWorld: enabling a component adds it there and disabling
 * removes it. Setters that change a collider's form go through Rebuild, which takes it out and
 * adds it again, and each kind describes its form in MakeShape. Bounds and ClosestPoint refresh
 * the world before they read a shape, and fall back to the object's position when there is none.
 */
#include "engine/physics/colliders.h"

#include "engine/physics/world.h"
#include "engine/render/renderers.h"

static const RegisterComponent<BoxCollider> box;
static const RegisterComponent<SphereCollider> sphere;
static const RegisterComponent<CapsuleCollider> capsule;
static const RegisterComponent<MeshCollider> mesh;
static const RegisterComponent<Body> body;

SceneObject& Contact::Object() const { return other->Object(); }

// Colliders

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::OnEnabled() { PhysicsWorld::Get().Add(*this); }

void Collider::OnDisabled() { PhysicsWorld::Get().Remove(*this); }

void Collider::OnFieldsSet() { Rebuild(); }

// A collider that has no shape and isn't active is left alone; its new values are read when it is
// enabled.
void Collider::Rebuild() {
  if (!shape && !ActiveAndEnabled()) return;
  PhysicsWorld::Get().Remove(*this);
  PhysicsWorld::Get().Add(*this);
}

void Collider::SetTrigger(bool trigger) {
  // std::exchange stores the new value and returns the old one, so setting the same value again
  // costs no rebuild.
  if (std::exchange(this->trigger, trigger) != trigger) Rebuild();
}

void Collider::SetCentre(Vec3 centre) {
  if (std::exchange(this->centre, centre) != centre) Rebuild();
}

void Collider::Bounds(Vec3& min, Vec3& max) const {
  PhysicsWorld::Get().Refresh();
  // Without a solid shape the box stays a single point at the object.
  min = max = Object().Position();
  if (!shape || !shape->solid) return;
  btVector3 low, high;
  shape->solid->getAabb(ToSolver(shape->position, shape->rotation), low, high);
  min = FromSolver(low), max = FromSolver(high);
}

Rectangle Collider::Footprint() const {
  Vec3 min, max;
  Bounds(min, max);
  return {Vec2(min.x, min.z), Vec2(max.x, max.z)};
}

Vec3 Collider::ClosestPoint(Vec3 point) const {
  PhysicsWorld::Get().Refresh();
  if (!shape || !shape->solid) return Object().Position();
  // A sphere of radius 0 stands for the point, so the general distance test between shapes can be
  // used.
  btSphereShape dot(0);
  const btTransform place = ToSolver(point, Quat(1, 0, 0, 0));
  // A mesh is searched in growing boxes.
  for (float range = 1; range < 1e6f; range *= 4)
    if (const Gap gap = Between(dot, place, *this, range); gap.distance <= range) return gap.point;
  return Object().Position();
}

void BoxCollider::SetSize(Vec3 size) {
  if (std::exchange(this->size, size) != size) Rebuild();
}

std::unique_ptr<Collider::Shape> BoxCollider::MakeShape() const { return std::make_unique<BoxShape>(*this, size); }

void SphereCollider::SetRadius(float radius) {
  if (std::exchange(this->radius, radius) != radius) Rebuild();
}

std::unique_ptr<Collider::Shape> SphereCollider::MakeShape() const {
  return std::make_unique<RoundShape>(*this, radius, 0.0f, 1);
}

void CapsuleCollider::SetMeasures(float radius, float height, int axis) {
  if (this->radius == radius && this->height == height && this->axis == axis) return;
  this->radius = radius;
  this->height = height;
  this->axis = axis;
  Rebuild();
}

std::unique_ptr<Collider::Shape> CapsuleCollider::MakeShape() const {
  return std::make_unique<RoundShape>(*this, radius, height, axis);
}

// Rebuilds without comparing, even when the same mesh is given again.
void MeshCollider::SetMesh(std::shared_ptr<Mesh> mesh, bool convex) {
  this->mesh = std::move(mesh);
  this->convex = convex;
  Rebuild();
}

void MeshCollider::OnEnabled() {
  // Must come before Collider::OnEnabled, which adds the collider to the world. The visible mesh
  // is borrowed only if none was set.
  if (const Ref<MeshVisual> shown = Get<MeshVisual>(); shown && !mesh) mesh = shown->mesh;
  Collider::OnEnabled();
}

std::unique_ptr<Collider::Shape> MeshCollider::MakeShape() const {
  // Fewer than three indices make no triangle, so there is no shape.
  if (!mesh || mesh->indices.size() < 3) return nullptr;
  return std::make_unique<MeshShape>(*this, mesh, convex);
}

// Bodies

Body::Body() = default;
Body::~Body() = default;

void Body::OnEnabled() { PhysicsWorld::Get().Add(*this); }

void Body::OnDisabled() { PhysicsWorld::Get().Remove(*this); }

// Until there is a solver state, `start` holds the velocity, so what SetVelocity was given can be
// read back either way.
Vec3 Body::Velocity() const { return state ? FromSolver(state->rigid.getLinearVelocity()) : start; }

void Body::SetVelocity(Vec3 velocity) {
  if (state)
    state->rigid.setLinearVelocity(ToSolver(velocity));
  else
    start = velocity;
}
