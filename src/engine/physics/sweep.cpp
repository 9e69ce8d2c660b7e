#include "engine/physics/sweep.h"

namespace {

constexpr float Far = std::numeric_limits<float>::max();
constexpr float Touching = 1e-4f;  // apart by less than this is in touch

// The nearest points of two segments; returns the way from the second's to the first's.
Vec3 BetweenSegments(Vec3 from1, Vec3 along1, Vec3 from2, Vec3 along2) {
  const Vec3 apart = from1 - from2;
  const float length1 = glm::dot(along1, along1), length2 = glm::dot(along2, along2);
  const float f = glm::dot(along2, apart), c = glm::dot(along1, apart), b = glm::dot(along1, along2);
  float s = 0, t = 0;
  if (length1 > 0) {
    const float spread = length1 * length2 - b * b;
    if (spread > 1e-6f * length1 * length2) s = Clamp01((b * f - c * length2) / spread);
    if (length2 > 0) t = (b * s + f) / length2;
    if (t < 0 || t > 1 || length2 == 0) {
      t = Clamp01(t);
      s = Clamp01((b * t - c) / length1);
    }
  } else if (length2 > 0) {
    t = Clamp01(f / length2);
  }
  return apart + along1 * s - along2 * t;
}

// Which side of a triangle's edges a point lies on, seen from its front.
bool OverTriangle(Vec3 point, const Piece& piece) {
  return glm::dot(glm::cross(piece.b - piece.a, point - piece.a), piece.front) >= 0 &&
         glm::dot(glm::cross(piece.c - piece.b, point - piece.b), piece.front) >= 0 &&
         glm::dot(glm::cross(piece.a - piece.c, point - piece.c), piece.front) >= 0;
}

Clearance MeasureTriangle(const Axis& axis, const Piece& piece) {
  const Vec3 along(0, axis.length, 0);
  const float low = glm::dot(axis.low - piece.a, piece.front), high = low + axis.length * piece.front.y;
  if (low < 0 && high < 0) return {Far, piece.front};
  if (low < 0 || high < 0) {
    if (OverTriangle(axis.low + along * (low / (low - high)), piece)) return {std::min(low, high), piece.front};
  } else if (OverTriangle(low <= high ? axis.low : axis.low + along, piece)) {
    return {std::min(low, high), piece.front};
  }
  // The nearest point lies on an edge, or below the other end of the axis.
  Vec3 nearest = BetweenSegments(axis.low, along, piece.a, piece.b - piece.a);
  float squared = glm::dot(nearest, nearest);
  for (const Vec3& apart : {BetweenSegments(axis.low, along, piece.b, piece.c - piece.b),
                            BetweenSegments(axis.low, along, piece.c, piece.a - piece.c)})
    if (const float other = glm::dot(apart, apart); other < squared) nearest = apart, squared = other;
  const float other = std::max(low, high);
  if (other > 0 && other * other < squared && OverTriangle(low > high ? axis.low : axis.low + along, piece))
    return {other, piece.front};
  const float distance = std::sqrt(squared);
  return {distance, distance > 1e-6f ? nearest / distance : piece.front};
}

}  // namespace

Clearance Measure(const Axis& axis, const Piece& piece) {
  if (piece.front != Vec3(0)) return MeasureTriangle(axis, piece);
  const Vec3 apart = BetweenSegments(axis.low, Vec3(0, axis.length, 0), piece.a, piece.b - piece.a);
  const float distance = glm::length(apart);
  // Two in the very same place go apart sideways, not one onto the other.
  return {distance - piece.radius, distance > 1e-6f ? apart / distance : Right};
}

Stop Sweep(const Axis& axis, float radius, Vec3 way, const std::vector<Piece>& pieces) {
  Stop stop;
  const Vec3 high = axis.low + Vec3(0, axis.length, 0);
  const Vec3 min = axis.low + glm::min(way, Vec3(0)) - radius, max = high + glm::max(way, Vec3(0)) + radius;
  for (const Piece& piece : pieces) {
    if (glm::any(glm::greaterThan(piece.min, max)) || glm::any(glm::lessThan(piece.max, min))) continue;
    // Both are convex: along the normal of their nearest points they can't meet before the gap is used up. So each
    // step is safe, and few are needed.
    float fraction = 0;
    for (int step = 0; step < 24 && fraction < stop.fraction; ++step) {
      const Clearance now = Measure({axis.low + way * fraction, axis.length}, piece);
      const float closing = -glm::dot(way, now.normal), gap = now.distance - radius;
      if (closing * (stop.fraction - fraction) < std::max(gap, Touching * 0.1f)) break;
      if (gap < Touching) {
        stop = {fraction, now.normal, &piece};
        break;
      }
      fraction += gap / closing;
    }
  }
  return stop;
}
