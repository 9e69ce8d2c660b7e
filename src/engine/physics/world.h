// Everything solid in the scene: the module's book-keeping, of no use to game code.
#pragma once

#include "engine/physics/shapes.h"

class PhysicsWorld {
 public:
  static PhysicsWorld& Get();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Add(Body& body);
  void Remove(Body& body);

  // Lets the shapes of moved objects follow. Every question starts with it; nothing moved, nothing to do.
  void Refresh() {
    if (!moved.empty()) FollowMoved();
  }
  void Moved(SceneObject& object);

  // Whether two colliders can touch at all: by layers, ignored pairs, and what belongs to one object.
  bool Meet(const Collider& a, const Collider& b) const;
  void SetPairIgnored(Ref<SceneObject> a, Ref<SceneObject> b, bool ignored);
  std::array<LayerMask, 32> meets;

  // Calls `visit(Collider&)` for what may reach into a box.
  template <class Visit>
  void InBox(Vec3 min, Vec3 max, Visit&& visit) {
    struct Callback : btBroadphaseAabbCallback {
      Visit& visit;
      explicit Callback(Visit& visit) : visit(visit) {}
      bool process(const btBroadphaseProxy* proxy) override {
        if (Collider* collider = Of(static_cast<btCollisionObject*>(proxy->m_clientObject))) visit(*collider);
        return true;
      }
    } callback(visit);
    Refresh();
    broadphase.aabbTest(ToSolver(min), ToSolver(max), callback);
  }
  static Collider* Of(const btCollisionObject* object) { return static_cast<Collider*>(object->getUserPointer()); }
  static Collider::Shape& ShapeOf(const Collider& collider) { return *collider.shape; }

  // A character met something on its way. Told at the next step, and at each one until the character moves again.
  void Touched(CharacterBody& walker, Collider& other, Vec3 point, Vec3 normal);
  void ForgetTouches(CharacterBody& walker);
  std::vector<CharacterBody*> walkers;
  void CarryWalkers();  // on what moved below them
  void Step();
  uint32_t steps = 0;

  btDbvtBroadphase broadphase;

 private:
  struct Dispatcher : btCollisionDispatcher {
    using btCollisionDispatcher::btCollisionDispatcher;
    bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override;
    bool needsResponse(const btCollisionObject* a, const btCollisionObject* b) override;
  };
  // Two colliders in touch; the normal points from the second toward the first.
  struct Touch {
    Ref<Collider> a, b;
    Vec3 point{0}, normal{0};
    bool trigger = false;
    bool SamePair(const Touch& other) const { return a == other.a && b == other.b; }
  };

  PhysicsWorld();
  void FollowMoved();
  void Follow(Collider& collider);
  void Hang(Collider& collider);  // into the solver's world, with a shape of its present scale
  void Unhang(Collider& collider);
  void Hang(Body& body);  // with its present settings and shape
  void Note(Collider& a, Collider& b, Vec3 point, Vec3 normal, bool trigger);
  void FindTouches();
  void FindInside(Collider& trigger);
  void TellTouches();

  btDefaultCollisionConfiguration configuration;
  Dispatcher dispatcher{&configuration};
  btSequentialImpulseConstraintSolver solver;
  btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
  std::vector<Ref<SceneObject>> moved;
  std::vector<Collider*> triggers;
  std::vector<Body*> bodies;
  std::vector<std::pair<Ref<SceneObject>, Ref<SceneObject>>> ignored;
  std::vector<Touch> touches, before, walked;
};

// How far a convex shape is from a collider: 0 when they touch; `point` is the collider's nearest one. What is out of
// `range` counts as infinitely far.
struct Gap {
  float distance = std::numeric_limits<float>::infinity();
  Vec3 point{0};
};
Gap Between(const btConvexShape& shape, const btTransform& place, const Collider& collider, float range = 0);

struct Body::State {
  explicit State(const btRigidBody::btRigidBodyConstructionInfo& info) : rigid(info) {}
  btRigidBody rigid;
  Collider* collider = nullptr;  // whose shape it has
  std::array<bool, 3> settings{};
};
