/*
 * Does the arithmetic for vectors, angles, rotations, colours and number conversion, mostly on top
 * of glm. Public functions take and return angles in degrees; radians stay inside. Normalise turns
 * vectors of almost no length into zero, and the rotation functions test for that and answer with
 * angle 0 or the identity. Interpolation clamps its fraction to stay between both ends.
 */
#include "engine/base/maths.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/text.h"

static float Radians(float degrees) { return degrees * (Pi / 180); }
static float Degrees(float radians) { return radians * (180 / Pi); }

Colour Colour::Hex(std::string_view text) {
  if (!text.empty() && text[0] == '#') text.remove_prefix(1);
  const auto bytes = FromHex(text);
  if (!bytes || bytes->size() < 3 || bytes->size() > 4) return {};
  // Three bytes mean an opaque colour: "#FF8000" gives 255, 128, 0 and alpha 255.
  return Bytes((*bytes)[0], (*bytes)[1], (*bytes)[2], bytes->size() == 4 ? (*bytes)[3] : 255);
}

Colour operator*(const Colour& a, const Colour& b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

Colour Lerp(const Colour& a, const Colour& b, float fraction) {
  return {Lerp(a.r, b.r, fraction), Lerp(a.g, b.g, fraction), Lerp(a.b, b.b, fraction), Lerp(a.a, b.a, fraction)};
}

Vec3 Normalise(Vec3 v) {
  const float length = glm::length(v);
  return length > 1e-5f ? v / length : Vec3(0);
}

Vec2 Normalise(Vec2 v) {
  const float length = glm::length(v);
  return length > 1e-5f ? v / length : Vec2(0);
}

// The difference and sum of unit vectors measure 2 sin and 2 cos of half the angle. At 90 degrees
// both are 1.414, atan2 gives 45, and doubling gives 90.
float Angle(Vec3 from, Vec3 to) {
  from = Normalise(from);
  to = Normalise(to);
  if (from == Vec3(0) || to == Vec3(0)) return 0;
  // Exact for small angles too, where the arc cosine is not.
  return Degrees(2 * std::atan2(glm::length(from - to), glm::length(from + to)));
}

float Angle(Quat from, Quat to) {
  if (glm::dot(from, to) < 0) to = -to;  // the same turn
  // A unit quaternion already holds half the turn, so the factor is 4 where vectors need 2. Inputs
  // must have unit length.
  return Degrees(4 * std::atan2(glm::length(from - to), glm::length(from + to)));
}

bool Near(Vec3 a, Vec3 b, float tolerance) {
  const Vec3 apart = a - b;
  return glm::dot(apart, apart) <= tolerance * tolerance;
}

Quat AngleAxis(float degrees, Vec3 axis) {
  axis = Normalise(axis);
  return axis == Vec3(0) ? Quat(1, 0, 0, 0) : glm::angleAxis(Radians(degrees), axis);
}

Quat Euler(Vec3 degrees) {
  // The rightmost factor acts first: z, then x, then y. EulerAngles relies on this order to take
  // the rotation apart.
  return AngleAxis(degrees.y, Up) * AngleAxis(degrees.x, Right) * AngleAxis(degrees.z, Forward);
}

Vec3 EulerAngles(Quat rotation) {
  const glm::mat3 m = glm::mat3_cast(glm::normalize(rotation));
  // m[column][row]; of y * x * z the third column is (sin y cos x, -sin x, cos y cos x).
  const float sine = std::clamp(-m[2][1], -1.0f, 1.0f);
  Vec3 angles;
  angles.x = std::asin(sine);
  // Near 90 degrees of pitch cos x approaches 0, and both arguments of the usual atan2 calls
  // vanish with it. The limit lies at about 89.7 degrees.
  if (std::abs(sine) < 0.99999f) {
    angles.y = std::atan2(m[2][0], m[2][2]);
    angles.z = std::atan2(m[0][1], m[1][1]);
  } else {
    // Straight up or down: the turn about z is counted as yaw.
    angles.y = std::atan2(-m[0][2], m[0][0]);
    angles.z = 0;
  }
  for (int i = 0; i < 3; ++i) {
    float angle = std::fmod(Degrees(angles[i]), 360.0f);
    if (angle < 0) angle += 360;
    // A tiny negative angle such as -0.000001 rounds to exactly 360 after the addition; this keeps
    // the result below 360.
    angles[i] = angle >= 360 ? 0 : angle;
  }
  return angles;
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  forward = Normalise(forward);
  if (forward == Vec3(0)) return Quat(1, 0, 0, 0);
  Vec3 right = Normalise(glm::cross(up, forward));
  // There is no right side when `up` is zero or parallel to `forward`. Steep directions then use
  // Forward, with its sign set by the slope, and others Up, so the second cross product can't
  // vanish.
  if (right == Vec3(0)) right = Normalise(glm::cross(std::abs(forward.y) > 0.9f ? Forward * -forward.y : Up, forward));
  return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

Quat FromTo(Vec3 from, Vec3 to) {
  from = Normalise(from);
  to = Normalise(to);
  if (from == Vec3(0) || to == Vec3(0)) return Quat(1, 0, 0, 0);
  const float dot = glm::dot(from, to);
  // Opposite vectors have no usable cross product. Any axis perpendicular to `from` gives a half
  // turn, and `side` is picked so that it isn't parallel to `from`.
  if (dot < -0.99999f) {
    const Vec3 side = std::abs(from.x) < 0.9f ? Right : Up;
    return AngleAxis(180, glm::cross(from, side));
  }
  const Vec3 axis = glm::cross(from, to);
  // 1 + dot and the cross product are the half-angle cosine and sine, both scaled alike, so
  // normalising is enough. At 90 degrees, 1 and 1 become 0.707 and 0.707.
  return glm::normalize(Quat(1 + dot, axis.x, axis.y, axis.z));
}

Quat RotateTowards(Quat from, Quat to, float maxDegrees) {
  const float angle = Angle(from, to);
  // At 90 degrees apart and a limit of 30 the fraction is 1/3. The test for 0 prevents a division
  // by zero when the limit is negative.
  return angle <= maxDegrees || angle == 0 ? to : Slerp(from, to, maxDegrees / angle);
}

Vec3 RotateAround(Vec3 point, Vec3 pivot, Vec3 axis, float degrees) {
  return pivot + AngleAxis(degrees, axis) * (point - pivot);
}

float Lerp(float a, float b, float fraction) { return a + (b - a) * Clamp01(fraction); }
Vec2 Lerp(Vec2 a, Vec2 b, float fraction) { return a + (b - a) * Clamp01(fraction); }
Vec3 Lerp(Vec3 a, Vec3 b, float fraction) { return a + (b - a) * Clamp01(fraction); }
Quat Slerp(Quat a, Quat b, float fraction) { return glm::slerp(a, b, Clamp01(fraction)); }

// The result lies above -180 and up to 180: from 350 to 10 the difference of -340 becomes 20.
float DeltaAngle(float from, float to) {
  float delta = std::fmod(to - from, 360.0f);
  if (delta > 180) delta -= 360;
  if (delta <= -180) delta += 360;
  return delta;
}

// The sum isn't wrapped: halfway from 350 to 10 is 360, not 0.
float LerpAngle(float a, float b, float fraction) { return a + DeltaAngle(a, b) * Clamp01(fraction); }

float MoveTowards(float from, float to, float step) {
  return std::abs(to - from) <= step ? to : from + (to > from ? step : -step);
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
  const float distance = glm::length(to - from);
  return distance <= step || distance == 0 ? to : from + (to - from) / distance * step;
}

// Moves like a critically damped spring. The caller must keep `velocity` from one call to the
// next, as it carries the motion.
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& velocity, float smoothTime, float maxSpeed, float dt) {
  if (dt <= 0) return from;
  smoothTime = std::max(smoothTime, 0.0001f);
  const float omega = 2 / smoothTime;
  const float x = omega * dt;
  // Approximates exp(-x) and stays between 0 and 1 for positive x, so a long frame can't make the
  // motion grow.
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  Vec3 change = from - to;
  const float most = maxSpeed * smoothTime, distance = glm::length(change);
  // Limiting the distance limits the speed; `target` then lies on the way to the goal instead of
  // at it.
  if (distance > most) change *= most / distance;
  const Vec3 target = from - change;
  const Vec3 impulse = (velocity + omega * change) * dt;
  velocity = (velocity - omega * impulse) * decay;
  Vec3 result = target + (change + impulse) * decay;
  // It never runs past its goal.
  if (glm::dot(to - from, result - to) > 0) {
    result = to;
    velocity = Vec3(0);
  }
  return result;
}

float SmoothDamp(float from, float to, float& velocity, float smoothTime, float maxSpeed, float dt) {
  // The motion runs along x alone, so both versions share one formula.
  Vec3 speed(velocity, 0, 0);
  const Vec3 result = SmoothDamp(Vec3(from, 0, 0), Vec3(to, 0, 0), speed, smoothTime, maxSpeed, dt);
  velocity = speed.x;
  return result.x;
}

template <class T>
static T TruncateTo(double value) {
  if (!(value == value)) return 0;
  // The largest int64_t rounds up to 2^63 as a double, which no longer fits; >= catches that value
  // before the cast, where it would be undefined.
  if (value >= static_cast<double>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
  if (value <= static_cast<double>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
  return static_cast<T>(value);
}
int32_t Truncate(double value) { return TruncateTo<int32_t>(value); }
int64_t TruncateLong(double value) { return TruncateTo<int64_t>(value); }

// `factor` applies to 1/30 of a second: 0.9 at a dt of 1/60 gives about 0.949, and two such frames
// multiply to 0.9 again.
float PerFrame(float factor, float dt) { return std::pow(factor, dt * 30); }
