// Vectors, rotations and numbers in this client's frame: left-handed, x right, y up, z forward, angles in degrees.
// A positive yaw turns forward towards right, a positive pitch looks down.
#pragma once

#include <cstdint>
#include <string_view>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr float Pi = 3.14159265358979f;
inline constexpr Vec3 Up{0, 1, 0};
inline constexpr Vec3 Forward{0, 0, 1};
inline constexpr Vec3 Right{1, 0, 0};

// Each part 0..1.
struct Colour {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Colour&) const = default;

  static constexpr Colour Bytes(int r, int g, int b, int a = 255) {
    return {static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255,
            static_cast<float>(a) / 255};
  }
  // "#rrggbb" or "#rrggbbaa", the "#" is optional; white when it is neither.
  static Colour Hex(std::string_view text);
  Colour Alpha(float alpha) const { return {r, g, b, alpha}; }
};
Colour operator*(const Colour& a, const Colour& b);
Colour Lerp(const Colour& a, const Colour& b, float fraction);

struct Rectangle {
  Vec2 min{0}, max{0};
  Vec2 Size() const { return max - min; }
  Vec2 Centre() const { return (min + max) * 0.5f; }
  bool Holds(Vec2 point) const { return point.x >= min.x && point.y >= min.y && point.x < max.x && point.y < max.y; }
};

// Zero for vectors shorter than 1e-5.
Vec3 Normalise(Vec3 v);
Vec2 Normalise(Vec2 v);
// 0..180, and 0 when one of them is zero.
float Angle(Vec3 from, Vec3 to);
float Angle(Quat from, Quat to);
// "Position changed" means by more than 1e-5.
bool Near(Vec3 a, Vec3 b, float tolerance = 1e-5f);

// Applies z, then x, then y.
Quat Euler(Vec3 degrees);
inline Quat Euler(float x, float y, float z) { return Euler(Vec3(x, y, z)); }
// Each angle in [0, 360).
Vec3 EulerAngles(Quat rotation);
Quat AngleAxis(float degrees, Vec3 axis);
// Looks along `forward`; the identity when that is zero.
Quat LookRotation(Vec3 forward, Vec3 up = Up);
// The shortest turn that takes `from` to `to`, opposite directions included.
Quat FromTo(Vec3 from, Vec3 to);
Quat RotateTowards(Quat from, Quat to, float maxDegrees);
Vec3 RotateAround(Vec3 point, Vec3 pivot, Vec3 axis, float degrees);

// Fractions are clamped to 0..1.
float Lerp(float a, float b, float fraction);
Vec2 Lerp(Vec2 a, Vec2 b, float fraction);
Vec3 Lerp(Vec3 a, Vec3 b, float fraction);
Quat Slerp(Quat a, Quat b, float fraction);
// Along the shorter arc.
float LerpAngle(float a, float b, float fraction);
// From `from` to `to` in (-180, 180].
float DeltaAngle(float from, float to);
float MoveTowards(float from, float to, float step);
Vec3 MoveTowards(Vec3 from, Vec3 to, float step);
// Critically damped; `velocity` is kept by the caller between calls.
float SmoothDamp(float from, float to, float& velocity, float smoothTime, float maxSpeed, float dt);
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& velocity, float smoothTime, float maxSpeed, float dt);

inline float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }
// Cuts toward zero and saturates; NaN is 0.
int32_t Truncate(double value);
int64_t TruncateLong(double value);
// A factor meant for each of 30 frames a second, such as 0.9, for a frame of any length.
float PerFrame(float factor, float dt);
