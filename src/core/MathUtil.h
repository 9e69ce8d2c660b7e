// Distances, directions and areas on the ground, and colours as vectors.
#pragma once

#include <span>

#include "core/TeamColours.h"
#include "engine/base/maths.h"

class SceneObject;

class MathUtil {
 public:
  static float GetCircleDistancePower(float x, float y) { return x * x + y * y; }
  static Vec4 GetVector4(const Colour& val) { return {val.r, val.g, val.b, val.a}; }
  static Vec4 GetVector4(const QxColor& val) { return {val.r, val.g, val.b, val.a}; }
  static Colour GetColor(const Vec4& val) { return {val.x, val.y, val.z, val.w}; }
  static QxColor GetQxColor(const Vec4& val);  // cut to whole numbers

  // Hue in degrees, saturation and value 0..1
  static Vec3 RGBConvertToHSV(const Colour& colour);
  static Colour HSVConvertToRGB(const Vec3& hsv);

  // On the ground: heights don't count.
  static float GetDistanceOfXZSquare(const Vec3& v1, const Vec3& v2);
  static bool IsInPolygon(const Vec3& checkPoint, std::span<const Vec3> polygonPoints);
  // From the line that begins at `v1` and goes on through `v2`; -100 behind its beginning.
  static float distanceToLine(const Vec3& vpos, const Vec3& v1, const Vec3& v2);
};

class TransformUtil {
 public:
  // In [0, 360), to the right. Within 8 degrees it is 0 or 180.
  static float RotateAngle(const Vec3& v1, const Vec3& v2);
  // Turns the object to where `direction` points on the ground, in its parent's space.
  static void RotateTransformToDirection(SceneObject& transform, const Vec3& direction);
};

// The named inks.
class ExtensionUtil {
 public:
  static constexpr QxColor paintRed{221, 77, 188, 255}, paintVioletred{37, 161, 213, 255}, paintBlue{54, 67, 231, 255},
      paintDarkviolet{97, 15, 165, 255}, paintLimegreen{68, 182, 68, 255}, paintOrange{217, 122, 16, 255},
      paintyYellowgreen{131, 158, 17, 255}, paintYellow{216, 181, 15, 255};
};
