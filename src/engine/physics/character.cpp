#include "engine/base/clock.h"
#include "engine/physics/world.h"

static const RegisterComponent<CharacterBody> registered;

namespace {

constexpr float Skin = 0.03f;    // kept free all round
constexpr float Ease = 0.002f;   // and a little more, so that what is slid along is not met again
constexpr float Stride = 0.15f;  // longer ways go in parts, so that corners are cut alike at every frame rate
constexpr float Slightest = 1e-4f;

// One Move, in coordinates that start at the body's feet.
class Walk {
 public:
  Axis axis;
  float radius;    // of the capsule, with its skin
  float walkable;  // what carries has a normal that points up at least that much
  float step;
  bool stood;  // before this way
  std::vector<Piece>& pieces;

  Collider* ground = nullptr;
  bool sides = false, above = false;
  struct Met {
    Collider* collider;
    Vec3 point, normal;
  };
  std::vector<Met>& met;

  // What may be in the way so far; nothing of `except`.
  void Gather(const CharacterBody& body, Vec3 feet, float far, const SceneObject* except = nullptr);
  bool Free();
  void Go(Vec3 way);
  void Ride(Vec3 way) { Slide(way); }  // on what carries it

 private:
  Stop Push(Vec3 way);
  void Note(const Stop& stop);
  bool Carries(const Stop& stop) const;
  void Along(Vec3 way);
  bool StepUp(Vec3 way);
  void Slide(Vec3 way);
  void Settle();
};

void Walk::Gather(const CharacterBody& body, Vec3 feet, float far, const SceneObject* except) {
  PhysicsWorld& world = PhysicsWorld::Get();
  const float reach = radius + far + step + Skin;
  const Vec3 min = axis.low - reach, max = axis.low + Vec3(0, axis.length, 0) + reach;
  pieces.clear();
  world.InBox(feet + min, feet + max, [&](Collider& other) {
    if (&other == &body || other.trigger || !world.Meet(body, other)) return;
    if (&other.Object() == except) return;
    const size_t first = pieces.size();
    PhysicsWorld::ShapeOf(other).AddPieces(feet, min, max, pieces);
    for (size_t i = first; i < pieces.size(); ++i) pieces[i].collider = &other;
  });
}

// As far as it gets.
Stop Walk::Push(Vec3 way) {
  Stop stop = Sweep(axis, radius, way, pieces);
  if (stop.piece) stop.fraction = std::max(0.0f, stop.fraction + Ease / glm::dot(way, stop.normal));
  axis.low += way * stop.fraction;
  return stop;
}

void Walk::Note(const Stop& stop) {
  const Vec3 nearest = axis.low + Vec3(0, stop.normal.y < 0 ? axis.length : 0, 0);
  met.push_back({stop.piece->collider, nearest - stop.normal * radius, stop.normal});
}

// Out of what it overlaps: up first, then aside, and never through something else. True when it did overlap.
bool Walk::Free() {
  std::array<const Piece*, 6> done{};
  for (const Piece*& worst : done) {
    Clearance clearance{};
    float most = 0;
    for (const Piece& piece : pieces) {
      const Clearance now = Measure(axis, piece);
      const float depth = radius - now.distance;
      if (depth < Ease * 2 || std::find(done.begin(), done.end(), &piece) != done.end()) continue;
      const float weight = depth + (now.normal.y > 0.1f ? 100.0f : 0);
      if (weight > most) worst = &piece, clearance = now, most = weight;
    }
    if (!worst) return done[0];
    const float depth = radius + Ease - clearance.distance;
    Push(clearance.normal.y > 0.1f ? Up * (depth / clearance.normal.y) : clearance.normal * depth);
  }
  return true;
}

void Walk::Go(Vec3 way) {
  const float far = way.y > 0 || !stood ? glm::length(way) : glm::length(Vec2(way.x, way.z));
  const float parts = std::max(1.0f, std::ceil(far / Stride));
  for (float part = 0; part < parts; ++part) {
    ground = nullptr;
    if (way.y > 0) {
      Slide(way / parts);
    } else {
      Along(Vec3(way.x, 0, way.z) / parts);
      Slide(Vec3(0, way.y, 0) / parts);
      if (stood && !ground) Settle();
    }
    stood = ground;
  }
}

// Something flat enough; or an edge of it, as long as there is a floor beside it: that is a step, and no ledge to hang
// on.
bool Walk::Carries(const Stop& stop) const {
  if (stop.normal.y >= walkable) return true;
  if (stop.normal.y < Slightest) return false;
  const bool edge = std::any_of(pieces.begin(), pieces.end(), [&](const Piece& piece) {
    return piece.front.y >= walkable && Measure(axis, piece).distance < radius + Ease * 2;
  });
  return edge && Sweep({axis.low}, Skin, Vec3(0, -radius - step, 0), pieces).piece;
}

// Level, or up a slope; steep things are walls.
void Walk::Along(Vec3 way) {
  std::array<Vec3, 6> met{};
  for (Vec3& normal : met) {
    const float length = glm::length(way);
    if (length < Slightest) return;
    float rise = 0;
    for (const Vec3& slope : met)
      if (slope.y >= walkable) rise = std::max(rise, -glm::dot(way, slope) / slope.y);
    // Up to 45 degrees a slope doesn't slow it down; a wall can't be run up.
    const float slower = std::min(1.0f, 2 * length * length / (length * length + rise * rise));
    const Stop stop = Push((way + Up * rise) * slower);
    way *= 1 - stop.fraction;
    if (!stop.piece) return;
    normal = stop.normal;
    if (normal.y >= walkable) continue;
    if (StepUp(way)) return;
    Note(stop);
    (normal.y < -0.5f ? above : sides) = true;
    normal = Normalise(Vec3(normal.x, 0, normal.z));
    way -= normal * glm::dot(way, normal);
    for (const Vec3& wall : met)
      if (wall.y == 0 && glm::dot(way, wall) < -Slightest) return;  // a corner
  }
}

bool Walk::StepUp(Vec3 way) {
  const Axis before = axis;
  Push(Vec3(0, step + Ease, 0));
  const Vec3 lifted = axis.low;
  Push(way);
  if (glm::distance(axis.low, lifted) > Slightest) {
    const Stop landing = Push(Vec3(0, before.low.y - lifted.y, 0));
    // The round bottom would get over more.
    const float top = axis.low.y - landing.normal.y * radius, floor = before.low.y - radius;
    if (!landing.piece || (Carries(landing) && top - floor < step + Skin)) return true;
  }
  axis = before;
  return false;
}

// Along whatever it meets: in the air, up a wall, down what is too steep to stand on.
void Walk::Slide(Vec3 way) {
  const bool down = way.y < 0;
  Vec3 last(0);
  for (int turn = 0; turn < 5 && glm::length(way) > Slightest; ++turn) {
    const Stop stop = Push(way);
    if (!stop.piece) return;
    Note(stop);
    const Vec3 normal = stop.normal;
    if (down && Carries(stop)) {
      ground = stop.piece->collider;
      return;
    }
    (normal.y < -0.5f ? above : sides) = true;
    way *= 1 - stop.fraction;
    way -= normal * glm::dot(way, normal);
    if (glm::dot(way, last) < 0) {
      const Vec3 crease = Normalise(glm::cross(normal, last));
      way = crease * glm::dot(way, crease);
    }
    last = normal;
    // Held between steep things: that carries as well.
    if (down && way.y > -Slightest) {
      ground = stop.piece->collider;
      return;
    }
  }
}

// Where the ground falls away by no more than a step, it stays on it.
void Walk::Settle() {
  const Axis before = axis;
  const Stop stop = Push(Vec3(0, -step - Ease, 0));
  if (stop.piece && Carries(stop))
    ground = stop.piece->collider, Note(stop);
  else
    axis = before;
}

Walk Begin(const CharacterBody& body, const RoundShape& capsule) {
  static std::vector<Piece> pieces;
  static std::vector<Walk::Met> met;
  met.clear();
  const Vec3 half = capsule.HalfAxis();
  return {.axis = {capsule.position - half - body.Position(), half.y * 2},
          .radius = capsule.Radius() + Skin,
          .walkable = std::max(std::cos(glm::radians(body.slopeLimit)) - 1e-3f, 0.01f),
          .step = body.stepHeight,
          .stood = body.Grounded(),
          .pieces = pieces,
          .met = met};
}

}  // namespace

std::unique_ptr<Collider::Shape> CharacterBody::MakeShape() const {
  auto made = std::make_unique<RoundShape>(*this, radius, height, 1, true);
  made->mobile = true;
  return made;
}

void CharacterBody::OnEnabled() {
  Collider::OnEnabled();
  PhysicsWorld::Get().walkers.push_back(this);
}

void CharacterBody::OnDisabled() {
  std::erase(PhysicsWorld::Get().walkers, this);
  Collider::OnDisabled();
  carrier = {};
}

void CharacterBody::SetMeasures(float height, Vec3 centre) {
  if (this->height == height && this->centre == centre) return;
  this->height = height;
  this->centre = centre;
  Rebuild();
}

void CharacterBody::SetRadius(float radius) {
  if (std::exchange(this->radius, radius) != radius) Rebuild();
}

void CharacterBody::Teleport(Vec3 position) {
  carrier = {};
  Object().SetPosition(position);
}

void CharacterBody::Move(Vec3 displacement) {
  if (!shape) return;
  PhysicsWorld& world = PhysicsWorld::Get();
  if (std::exchange(movedAfter, world.steps) != world.steps) world.ForgetTouches(*this);
  Ride();
  world.Refresh();

  Walk walk = Begin(*this, static_cast<const RoundShape&>(*shape));
  const Vec3 feet = Position(), low = walk.axis.low;
  const float far = glm::length(displacement);
  walk.Gather(*this, feet, far);
  if (walk.Free()) walk.Gather(*this, feet, far);
  const Vec3 start = walk.axis.low;
  walk.Go(displacement);

  grounded = walk.ground;
  hitSides = walk.sides;
  hitAbove = walk.above;
  velocity = Time::Delta() > 0 ? (walk.axis.low - start) / Time::Delta() : Vec3(0);
  Object().SetPosition(feet + walk.axis.low - low);
  StandOn(walk.ground ? &walk.ground->Object() : nullptr);
  for (const Walk::Met& one : walk.met) world.Touched(*this, *one.collider, feet + one.point, one.normal);
}

void CharacterBody::StandOn(SceneObject* platform) {
  carrier = platform;
  if (!platform) return;
  carrierPlace = platform->PlaceVersion();
  carrierHeading = platform->EulerDegrees().y;
  standing = Position();
  foothold = platform->ToLocal(standing);
}

void CharacterBody::Ride() {
  SceneObject* platform = carrier.Get();
  if (!platform || platform->PlaceVersion() == carrierPlace) return;
  // Other code may have put it elsewhere, or on the platform as its part.
  if (!Near(Position(), standing, 0.01f)) {
    carrier = {};
    return;
  }
  if (!Object().IsBelow(*platform)) {
    constexpr float Leap = 3;  // metres in a frame: it begins anew somewhere else, without him
    const Vec3 way = platform->ToWorld(foothold) - Position();
    if (glm::length(way) > Leap) {
      carrier = {};
      return;
    }
    if (shape) {
      PhysicsWorld::Get().Refresh();
      Walk walk = Begin(*this, static_cast<const RoundShape&>(*shape));
      const Vec3 low = walk.axis.low;
      walk.Gather(*this, Position(), glm::length(way), platform);
      walk.Ride(way);
      Object().SetPosition(Position() + walk.axis.low - low);
    }
    Object().Turn(DeltaAngle(carrierHeading, platform->EulerDegrees().y));
  }
  StandOn(platform);
}
