/*
 * Mirrors the scene's colliders and bodies in a Bullet world, steps it, writes what flew back to
 * the scene objects and tells components about contacts. A collider hangs in that world either as
 * a collision object of its own or as the shape of a Body on its object. Moved objects are only
 * queued; Refresh lets their shapes follow before a step or a box query. A step gathers contacts
 * from the solver, walkers and triggers into one list and compares it with the previous step's.
 */
#include "engine/physics/world.h"

#include "engine/base/clock.h"
#include "engine/base/guard.h"
#include "engine/scene/engine.h"

namespace {

constexpr float WorldGravity = 15;

// Only flying bodies are the solver's business. Everything else just stands in their way.
enum Group { Flying = 1, Standing = 2 };

btEmptyShape nothing;

const InPhase step(Phase::Physics, [] { PhysicsWorld::Get().Step(); });
// After everything that moves platforms.
const InPhase ride(Phase::Animation, [] { PhysicsWorld::Get().CarryWalkers(); }, -1);

}  // namespace

PhysicsWorld& PhysicsWorld::Get() {
  static PhysicsWorld world;
  return world;
}

// Pools of 4096 each, as the solver would have them, take 4 MB. What doesn't fit is found room for as it comes.
static btDefaultCollisionConstructionInfo SmallPools() {
  btDefaultCollisionConstructionInfo info;
  info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 256;
  return info;
}

PhysicsWorld::PhysicsWorld() : configuration(SmallPools()) {
  meets.fill(AllLayers);
  broadphase.m_deferedcollide = true;
  // Bullet then refreshes the boxes of active objects only. Standing ones are asleep, so their
  // boxes change only through updateSingleAabb in Follow.
  world.setForceUpdateAllAabbs(false);
  world.setGravity(btVector3(0, -WorldGravity, 0));
}

// What is where

void Physics::Moved(SceneObject& object) { PhysicsWorld::Get().Moved(object); }

void PhysicsWorld::Moved(SceneObject& object) {
  object.solid = SceneObject::Solid::Moved;
  // An object may be queued twice: FollowMoved sets it to Still at the first entry and skips the
  // second.
  moved.emplace_back(object);
}

void PhysicsWorld::FollowMoved() {
  for (const Ref<SceneObject>& ref : moved) {
    SceneObject* object = ref.Get();
    if (!object || object->solid != SceneObject::Solid::Moved) continue;
    object->solid = SceneObject::Solid::Still;
    for (Component* component : object->Components())
      if (auto* collider = dynamic_cast<Collider*>(component); collider && collider->shape) {
        const Vec3 position = collider->shape->position;
        const Quat rotation = collider->shape->rotation;
        Follow(*collider);
        collider->shape->mobile |= position != collider->shape->position || rotation != collider->shape->rotation;
      }
  }
  moved.clear();
}

void PhysicsWorld::Add(Collider& collider) {
  if (collider.shape) return;
  collider.shape = collider.MakeShape();
  if (!collider.shape) return;
  Collider::Shape& shape = *collider.shape;
  SceneObject& object = collider.Object();
  if (object.solid == SceneObject::Solid::No) object.solid = SceneObject::Solid::Still;
  if (collider.trigger) {
    triggers.push_back(&collider);
  } else if (!shape.mobile) {
    // A body carries one collider, so the first Body that has its state and is still free takes
    // this one. Without such a body the collider stands on its own.
    for (Component* component : object.Components())
      if (auto* body = dynamic_cast<Body*>(component); body && body->state && !body->state->collider) {
        shape.body = body;
        shape.mobile = true;
        body->state->collider = &collider;
        break;
      }
  }
  Follow(collider);
}

// The body outlives its collider: its pointer is cleared before Hang, which then puts it back into
// the world with the empty shape that Unhang gave it.
void PhysicsWorld::Remove(Collider& collider) {
  if (!collider.shape) return;
  Unhang(collider);
  if (Body* body = collider.shape->body) {
    body->state->collider = nullptr;
    Hang(*body);
  }
  std::erase(triggers, &collider);
  collider.shape.reset();
}

void PhysicsWorld::Follow(Collider& collider) {
  Collider::Shape& shape = *collider.shape;
  if (shape.Follow(collider.Object())) {
    Unhang(collider);
    Hang(collider);
  }
  if (!shape.solid) return;
  const btTransform place = ToSolver(shape.position, shape.rotation);
  if (shape.body) {
    btRigidBody& rigid = shape.body->state->rigid;
    // One that is placed by code gets its speed from the way between two steps.
    if (rigid.isKinematicObject())
      rigid.setWorldTransform(place);
    else
      rigid.setCenterOfMassTransform(place);
    // Box queries between steps read the broadphase, so the box has to be right before the solver
    // runs again.
    world.updateSingleAabb(&rigid);
  } else {
    shape.placed->setWorldTransform(place);
    world.updateSingleAabb(shape.placed.get());
  }
}

// Expects an unhung collider. With a zero in the scale no solid is made: a collider without a body
// then stays out of the world, while a body is hung with the empty shape.
void PhysicsWorld::Hang(Collider& collider) {
  Collider::Shape& shape = *collider.shape;
  const bool nothingLeft = shape.scale.x == 0 || shape.scale.y == 0 || shape.scale.z == 0;
  // FindInside casts a trigger's solid to btConvexShape, so what MakeSolid returns for a true
  // argument must be convex.
  if (!nothingLeft) shape.solid = shape.MakeSolid(collider.trigger || shape.body);
  if (shape.body) return Hang(*shape.body);
  if (!shape.solid) return;
  shape.placed = std::make_unique<btCollisionObject>();
  shape.placed->setCollisionShape(shape.solid.get());
  shape.placed->setUserPointer(&collider);
  shape.placed->setWorldTransform(ToSolver(shape.position, shape.rotation));
  shape.placed->forceActivationState(ISLAND_SLEEPING);
  // Two objects pair up only if each one's group is in the other's mask. Standing is 2 and the
  // mask here 1, so standing ones never pair with each other.
  world.addCollisionObject(shape.placed.get(), Standing, Flying);
}

// The world holds bare pointers, so objects leave it before their shape is freed. A body is left
// with the empty shape and no user pointer, and stays out of the world until it is hung again.
void PhysicsWorld::Unhang(Collider& collider) {
  Collider::Shape& shape = *collider.shape;
  if (shape.placed) world.removeCollisionObject(shape.placed.get());
  if (shape.body) {
    btRigidBody& rigid = shape.body->state->rigid;
    world.removeRigidBody(&rigid);
    rigid.setCollisionShape(&nothing);
    rigid.setUserPointer(nullptr);
  }
  shape.placed.reset();
  shape.solid.reset();
}

void PhysicsWorld::CarryWalkers() {
  for (CharacterBody* walker : walkers) walker->Ride();
}

// Bodies

void PhysicsWorld::Add(Body& body) {
  body.state = std::make_unique<Body::State>(btRigidBody::btRigidBodyConstructionInfo(1, nullptr, &nothing));
  body.state->rigid.setCenterOfMassTransform(ToSolver(body.Position(), body.Object().Rotation()));
  // The starting speed is used up here, so adding the body again doesn't apply it a second time.
  body.state->rigid.setLinearVelocity(ToSolver(std::exchange(body.start, Vec3(0))));
  bodies.push_back(&body);
  Hang(body);
  // A collider looks for a body only when it is added, so one that was there first is rebuilt to
  // find this one.
  for (Component* component : body.Object().Components())
    if (auto* collider = dynamic_cast<Collider*>(component);
        collider && collider->shape && !collider->trigger && !dynamic_cast<CharacterBody*>(collider)) {
      collider->Rebuild();
      break;
    }
}

// The collider goes first, as Unhang needs the body's state; that puts the bare body back into the
// world, hence removeRigidBody after it. The state is gone before the collider is added again, so
// the collider can't take this body once more.
void PhysicsWorld::Remove(Body& body) {
  if (!body.state) return;
  Collider* collider = body.state->collider;
  if (collider) Remove(*collider);
  world.removeRigidBody(&body.state->rigid);
  body.state.reset();
  std::erase(bodies, &body);
  if (collider) Add(*collider);
}

static std::array<bool, 3> SettingsOf(const Body& body) { return {body.gravity, body.moved, body.continuous}; }

void PhysicsWorld::Hang(Body& body) {
  body.state->settings = SettingsOf(body);
  btRigidBody& rigid = body.state->rigid;
  world.removeRigidBody(&rigid);
  btVector3 inertia(1, 1, 1);
  if (Collider* collider = body.state->collider; collider && collider->shape->solid) {
    btCollisionShape& solid = *collider->shape->solid;
    rigid.setCollisionShape(&solid);
    rigid.setUserPointer(collider);
    solid.calculateLocalInertia(1, inertia);
    btVector3 min, max;
    solid.getAabb(btTransform::getIdentity(), min, max);
    const btVector3 half = (max - min) * 0.5f;
    // Bounds of 2 by 1 by 0.5 give 0.25: a continuous body is swept once it moves more than 0.25
    // in a step, with a sphere of radius 0.2 that fits inside. A threshold of 0 turns the sweep
    // off.
    const float inner = half[half.minAxis()];
    rigid.setCcdMotionThreshold(body.continuous ? inner : 0);
    rigid.setCcdSweptSphereRadius(body.continuous ? inner * 0.8f : 0);
  }
  rigid.setMassProps(body.moved ? 0 : 1, inertia);
  // Has to follow setMassProps, which marks a body of mass 0 as static; this replaces that mark
  // with kinematic alone.
  rigid.setCollisionFlags(body.moved ? btCollisionObject::CF_KINEMATIC_OBJECT : 0);
  rigid.setFlags(body.gravity ? 0 : BT_DISABLE_WORLD_GRAVITY);
  // Clears what an earlier Hang left. addRigidBody then gives the world's gravity to flying bodies
  // that don't have it disabled.
  rigid.setGravity(btVector3(0, 0, 0));
  rigid.setDamping(0, 0.3f);
  rigid.forceActivationState(DISABLE_DEACTIVATION);
  world.addRigidBody(&rigid, body.moved ? Standing : Flying, body.moved ? Flying : Flying | Standing);
}

// Who meets whom

bool PhysicsWorld::Meet(const Collider& a, const Collider& b) const {
  const SceneObject &first = a.Object(), &second = b.Object();
  // For layers 3 and 8 this reads bit 8 of meets[3]. Only the first one's mask is asked, so the
  // masks must agree both ways for the order not to matter.
  if (!(meets[static_cast<size_t>(first.Layer())] >> second.Layer() & 1)) return false;
  if (first.IsBelow(second) || second.IsBelow(first)) return false;
  for (const auto& [one, other] : ignored) {
    if (!one || !other) continue;
    if (first.IsBelow(*one) && second.IsBelow(*other)) return false;
    if (first.IsBelow(*other) && second.IsBelow(*one)) return false;
  }
  return true;
}

void PhysicsWorld::SetPairIgnored(Ref<SceneObject> a, Ref<SceneObject> b, bool ignore) {
  // Drops pairs with an ended object and this pair in either order, so that ignoring twice keeps
  // one entry.
  std::erase_if(ignored, [&](const auto& pair) {
    return !pair.first || !pair.second || (pair.first == a && pair.second == b) ||
           (pair.first == b && pair.second == a);
  });
  if (ignore && a && b) ignored.emplace_back(a, b);
}

bool PhysicsWorld::Dispatcher::needsCollision(const btCollisionObject* a, const btCollisionObject* b) {
  // Triggers are kept from the solver here and left to FindInside. A body without a collider has
  // no user pointer and meets nothing.
  const Collider *first = Of(a), *second = Of(b);
  return first && second && !first->trigger && !second->trigger && btCollisionDispatcher::needsCollision(a, b) &&
         PhysicsWorld::Get().Meet(*first, *second);
}

// Asked again for contacts that are left from an earlier step.
bool PhysicsWorld::Dispatcher::needsResponse(const btCollisionObject* a, const btCollisionObject* b) {
  return btCollisionDispatcher::needsResponse(a, b) && needsCollision(a, b);
}

// One step

void PhysicsWorld::Step() {
  ++steps;
  Refresh();
  for (Body* body : bodies)
    if (body->state->settings != SettingsOf(*body)) Hang(*body);
  // With 0 substeps Bullet takes exactly one step of this length and saves up no time.
  world.stepSimulation(Time::FixedDelta, 0);
  for (Body* body : bodies) {
    if (body->moved) continue;
    const btTransform& place = body->state->rigid.getWorldTransform();
    const Quat rotation = FromSolver(place.getRotation());
    const Collider* collider = body->state->collider;
    // The rigid body's origin is the collider's centre. With a centre of (0, 1, 0), a scale of 2
    // and no rotation, a body at height 5 puts its object at 3.
    const Vec3 centre = collider ? collider->centre * collider->shape->scale : Vec3(0);
    body->Object().Place(FromSolver(place.getOrigin()) - rotation * centre, rotation);
  }
  FindTouches();
  TellTouches();
}

// Puts the lower address first, so that SamePair finds a pair whichever way round it was met; the
// normal is turned with it. A pair counts once, with the point of whoever noted it first.
void PhysicsWorld::Note(Collider& a, Collider& b, Vec3 point, Vec3 normal, bool trigger) {
  const bool swap = std::less<>()(&b, &a);
  const Touch touch{swap ? b : a, swap ? a : b, point, swap ? -normal : normal, trigger};
  if (std::none_of(touches.begin(), touches.end(), [&](const Touch& known) { return known.SamePair(touch); }))
    touches.push_back(touch);
}

void PhysicsWorld::Touched(CharacterBody& walker, Collider& other, Vec3 point, Vec3 normal) {
  walked.push_back({walker, other, point, normal});
}

void PhysicsWorld::ForgetTouches(CharacterBody& walker) {
  std::erase_if(walked, [&](const Touch& touch) { return touch.a.Get() == &walker || !touch.a || !touch.b; });
}

void PhysicsWorld::FindTouches() {
  touches.clear();
  for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
    // Bullet keeps a manifold while the boxes overlap, even without contact points. needsCollision
    // also rules out missing colliders, which the dereferences below rely on.
    if (!manifold.getNumContacts() || !dispatcher.needsCollision(manifold.getBody0(), manifold.getBody1())) continue;
    const btManifoldPoint& point = manifold.getContactPoint(0);
    Collider &a = *Of(manifold.getBody0()), &b = *Of(manifold.getBody1());
    // On what was hit; a fast body may be deep inside by now.
    const btVector3& place = b.shape->body ? point.getPositionWorldOnA() : point.getPositionWorldOnB();
    Note(a, b, FromSolver(place), FromSolver(point.m_normalWorldOnB), false);
  }
  for (const Touch& touch : walked)
    if (touch.a && touch.b && touch.a->shape && touch.b->shape)
      Note(*touch.a, *touch.b, touch.point, touch.normal, false);
  // FindInside reads a trigger's solid and bounds before InBox refreshes, so everything has to
  // follow now.
  Refresh();
  for (Collider* trigger : triggers) FindInside(*trigger);
}

static std::vector<Ref<Component>> Listeners(const SceneObject& object) {
  std::vector<Ref<Component>> listeners;
  for (Component* component : object.Components())
    if (component->Type().hooks & ComponentType::Contacts) listeners.emplace_back(component);
  return listeners;
}

void PhysicsWorld::FindInside(Collider& trigger) {
  const Collider::Shape& volume = *trigger.shape;
  if (!volume.solid) return;
  // Without a listener on either side nobody would hear of the contact, so the gap isn't measured.
  const bool heard = !Listeners(trigger.Object()).empty();
  Vec3 min, max;
  trigger.Bounds(min, max);
  InBox(min, max, [&](Collider& other) {
    const Collider::Shape& shape = *other.shape;
    if (!volume.mobile && !shape.mobile) return;
    if (!heard && Listeners(other.Object()).empty()) return;
    if (&other == &trigger || !Meet(trigger, other)) return;
    const btTransform place = ToSolver(volume.position, volume.rotation);
    const Gap gap = Between(static_cast<const btConvexShape&>(*volume.solid), place, other);
    if (gap.distance <= 0) Note(trigger, other, gap.point, Normalise(volume.position - shape.position), true);
  });
}

void PhysicsWorld::TellTouches() {
  using Hook = void (Component::*)(const Contact&);
  const auto tell = [](const Touch& touch, Hook hook, bool first) {
    const Ref<Collider>&to = first ? touch.a : touch.b, other = first ? touch.b : touch.a;
    if (!to || !other || !to->Object().Active()) return;
    for (const Ref<Component>& listener : Listeners(to->Object())) {
      // An earlier callback may have ended either of them.
      if (!listener || !other) continue;
      // The normal points toward the one being told: the touch's own does so for a, the reversed
      // one for b.
      const Contact contact{other.Get(), touch.point, first ? touch.normal : -touch.normal, touch.trigger};
      Guarded("contact", [&] { ((*listener).*hook)(contact); });
    }
  };
  const auto among = [](const std::vector<Touch>& list, const Touch& touch) {
    return std::any_of(list.begin(), list.end(), [&](const Touch& known) { return known.SamePair(touch); });
  };
  // A pair that touches in steps 5 and 6 but not in 7 hears began, stays, ended. If either
  // collider has ended by then, neither side hears anything, as tell drops such touches.
  std::vector<Touch> last = std::exchange(before, touches);
  for (const Touch& touch : before)
    for (const bool first : {true, false})
      tell(touch, among(last, touch) ? &Component::OnContactStays : &Component::OnContactBegan, first);
  for (const Touch& touch : last)
    if (!among(before, touch))
      for (const bool first : {true, false}) tell(touch, &Component::OnContactEnded, first);
}
