/*
 * Draws all its chance from one generator, so that a seed makes the sequence repeatable.
 */
#include "engine/base/random.h"

#include <random>

static std::mt19937_64& Source() {
  static std::mt19937_64 source(std::random_device{}());
  return source;
}

void Random::Seed(uint64_t seed) { Source().seed(seed); }

int Random::Range(int from, int to) {
  return to > from ? std::uniform_int_distribution<int>(from, to - 1)(Source()) : from;
}

float Random::Range(float from, float to) { return from + (to - from) * static_cast<float>(Value()); }

// The top 53 bits fit a double exactly, so the result stays below 1.
double Random::Value() { return static_cast<double>(Source()() >> 11) * 0x1p-53; }

Vec3 Random::OnUnitSphere() {
  const float z = Range(-1.0f, 1.0f), angle = Range(0.0f, 2 * Pi);
  const float radius = std::sqrt(std::max(0.0f, 1 - z * z));
  return {radius * std::cos(angle), radius * std::sin(angle), z};
}

// Volume grows with the cube of the radius; without the root, points would crowd the centre.
Vec3 Random::InUnitSphere() { return OnUnitSphere() * std::cbrt(Range(0.0f, 1.0f)); }
