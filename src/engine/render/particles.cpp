/*
 * Moves particles and trails frame by frame and gives those without a material a look of their
 * own. Particles::OnLateFrame first ages, moves and removes what is there and then emits, so new
 * particles stay where they were born until the next frame. Emit relies on `lastPosition`, which
 * is therefore renewed only at the end. The default materials are made at first use and shared, so
 * a change to one shows wherever it is used.
 */
#include "engine/render/particles.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/engine.h"

namespace {

// What particles without a material of their own look like: a round drop; of ink, it shines.
std::shared_ptr<Material> drop, wetDrop, puff, ring;
const InPhase stop(Phase::Stop, [] { drop = wetDrop = puff = ring = nullptr; });

const std::shared_ptr<Material>& WetDrop() {
  if (wetDrop) return wetDrop;
  wetDrop = std::make_shared<Material>();
  wetDrop->shader = "drop";
  return wetDrop;
}

const std::shared_ptr<Material>& Pictured(std::shared_ptr<Material>& kept, std::shared_ptr<Texture> (*picture)()) {
  if (kept) return kept;
  kept = std::make_shared<Material>();
  kept->shader = "unlit";
  kept->Set("_MainTex", picture());
  return kept;
}

// `look` tells brightness and opacity at a place between (-1, -1) and (1, 1).
template <class Look>
std::shared_ptr<Texture> Draw(int size, Look look) {
  std::vector<uint8_t> pixels;
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      // `look` is asked at pixel centres: for 64 pixels the first lies at 0.5 / 32 - 1 = -0.984.
      // Its answers must stay between 0 and 1 to fit into a byte.
      const Vec2 seen = look((Vec2(x, y) + 0.5f) / (static_cast<float>(size) * 0.5f) - 1.0f) * 255.0f;
      const auto light = static_cast<uint8_t>(seen.x);
      pixels.insert(pixels.end(), {light, light, light, static_cast<uint8_t>(seen.y)});
    }
  std::shared_ptr<Texture> drawn = Texture::Make(size, size);
  drawn->Write(pixels);
  return drawn;
}

// Soft balls before each other, lit from above.
std::shared_ptr<Texture> Puff() {
  static constexpr Vec3 Balls[] = {{0, 0, 0.62f},          {-0.42f, -0.3f, 0.46f}, {0.4f, -0.34f, 0.5f},
                                   {-0.46f, 0.26f, 0.44f}, {0.1f, 0.48f, 0.46f},   {0.5f, 0.2f, 0.4f},
                                   {0, -0.1f, 0.4f}};  // place, radius
  constexpr float Soft = 0.85f, Dark = 0.62f;
  return Draw(64, [](Vec2 at) {
    Vec2 seen(Dark, 0);
    for (const Vec3& ball : Balls) {
      const Vec2 way = (at - Vec2(ball)) / ball.z;
      // Full within 0.15 of the ball's radius, fading to nothing at its rim. Later balls cover the
      // brightness of earlier ones, while opacity keeps the highest value.
      const float covers = Clamp01((1 - glm::length(way)) / Soft);
      seen.x = Lerp(seen.x, Lerp(Dark, 1, Clamp01(0.6f + 0.5f * way.y)), covers);
      seen.y = std::max(seen.y, 0.85f * covers);
    }
    return seen;
  });
}

std::shared_ptr<Texture> Ring() {
  constexpr float Middle = 0.8f, Half = 0.18f;
  // Opaque at 0.8 from the centre and gone at 0.62 and 0.98, just inside the picture's edge.
  return Draw(64, [](Vec2 at) { return Vec2(1, Clamp01(1 - std::abs(glm::length(at) - Middle) / Half)); });
}

const std::shared_ptr<Material>& LookOf(const Particles& particles) {
  if (particles.wet) return WetDrop();
  if (particles.smoke) return Pictured(puff, Puff);
  if (particles.ripples) return Pictured(ring, Ring);
  return Pictured(drop, [] { return Texture::Disc(32, 1 / 16.0f); });
}

}  // namespace

void Particles::OnEnabled() {
  Visual::OnEnabled();
  if (materials.empty()) SetMaterial(LookOf(*this));
  particles.clear();
  clock = owed = 0;
  begun = false;  // who shows it may still put it into its place
}

void Particles::SetStartColour(Colour colour) {
  startColour = colour;
  // The end keeps its own opacity, so a new tint doesn't undo the fading.
  endColour = {colour.r, colour.g, colour.b, endColour.a};
}

bool Particles::Alive() const { return !particles.empty() || looping || clock < duration; }
int Particles::Count() const { return static_cast<int>(particles.size()); }

void Particles::Emit(int count) {
  const auto varied = [](float value, float varies) { return value * (1 + Random::Range(-varies, varies)); };
  const float wide = glm::radians(spread), scale = Object().Scale().x;
  const Vec3 way = Position() - lastPosition;
  // What exceeds the limit is dropped, not made up for later.
  for (int i = 0; i < count && Count() < limit; ++i) {
    // Upwards, inside a cone.
    const float turn = Random::Range(0.0f, 2 * Pi), lean = wide * std::sqrt(Random::Range(0.0f, 1.0f));
    Vec3 direction(std::sin(lean) * std::cos(turn), std::cos(lean), std::sin(lean) * std::sin(turn));
    Vec3 position = Random::InUnitSphere() * radius;
    if (worldSpace) {
      direction = Object().Rotation() * direction * scale;
      // All along the way of this frame, so that fast things leave no gaps.
      position = Object().ToWorld(position) - way * Random::Range(0.0f, 1.0f);
    }
    particles.push_back({position, direction * varied(speed, speedVaries), 0,
                         std::max(0.01f, varied(lifetime, lifetimeVaries)), varied(size, sizeVaries)});
  }
}

void Particles::OnLateFrame() {
  // Held at 0, since strong drag in a long frame would otherwise turn the velocity round.
  const float dt = Time::Delta(), kept = std::max(0.0f, 1 - drag * dt);
  // Down in the world, whatever way the object turns.
  const Vec3 pull = (worldSpace ? Up * Object().Scale().x : Object().DirectionToLocal(Up)) * (gravity * dt);
  for (Particle& particle : particles) {
    particle.age += dt;
    particle.velocity = particle.velocity * kept - pull;
    particle.position += particle.velocity * dt;
  }
  std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  // The first frame has no way behind it; an old position would strew the burst between there and
  // here.
  if (!begun) lastPosition = Position();
  const bool newRound = !std::exchange(begun, true) || (looping && clock >= duration);
  if (newRound) {
    // The excess is carried over to keep the rhythm: at a duration of 2, a clock of 2.01 goes on
    // from 0.01.
    clock = std::max(0.0f, clock - duration);
    Emit(burst);
  }
  if (clock < duration) {
    clock += dt;
    // Fractions are saved up: a rate of 10 at 0.016 seconds owes 0.16 a frame, so the seventh
    // frame emits one and keeps 0.12.
    owed += rate * dt;
    const int due = static_cast<int>(owed);
    owed -= static_cast<float>(due);
    Emit(due);
  }
  lastPosition = Position();
}

void Trail::OnEnabled() {
  Visual::OnEnabled();
  // Otherwise the trail would reach back to where it was last switched off.
  Clear();
  if (!materials.empty()) return;
  const auto plain = std::make_shared<Material>();  // whoever tints it would get a lit one
  plain->shader = "unlit";
  SetMaterial(plain);
}

void Trail::OnLateFrame() {
  const double now = Time::Now();
  std::erase_if(points, [&](const Point& point) { return now - point.time > static_cast<double>(seconds); });
  const Vec3 position = Position();
  // The last point goes along with the object until it is a step away from the one before. With a
  // step of 0.1 and positions 0, 0.04, 0.08 and 0.12, the points 0, 0.08 and 0.12 are left.
  if (points.size() > 1 && glm::distance(points[points.size() - 2].position, position) < step) points.pop_back();
  points.push_back({position, now});
}
