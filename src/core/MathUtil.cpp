/*
 * Helpers for colours, distances on the ground and turns about the vertical. They keep no state:
 * results depend on the arguments alone, and only RotateTransformToDirection changes an object.
 */
#include "core/MathUtil.h"

#include "engine/scene/object.h"

QxColor MathUtil::GetQxColor(const Vec4& val) {
  // Drops the fraction instead of rounding: 254.9 becomes 254.
  return {Truncate(val.x), Truncate(val.y), Truncate(val.z), Truncate(val.w)};
}

Vec3 MathUtil::RGBConvertToHSV(const Colour& colour) {
  const auto [r, g, b] = std::tuple(colour.r, colour.g, colour.b);
  const float most = std::max({r, g, b}), range = most - std::min({r, g, b});
  // Grey has no hue, and the divisions below would be by zero.
  if (range == 0) return {0, 0, most};
  // Sectors are 60 degrees wide, with red at 0, green at 2 and blue at 4. For (1, 0, 0.5) red
  // leads and gives -0.5, which wraps to 5.5, a hue of 330.
  const float sector = b == most ? (r - g) / range + 4 : g == most ? (b - r) / range + 2 : (g - b) / range;
  return {60 * (sector < 0 ? sector + 6 : sector), range / most, most};
}

Colour MathUtil::HSVConvertToRGB(const Vec3& hsv) {
  // Takes the hue in degrees, below 360. With (330, 1, 1) the sector is 5, part is 0.5, and the
  // last case returns (1, 0, 0.5).
  const float sector = hsv.x / 60, part = sector - std::floor(sector), v = hsv.z;
  const float low = v * (1 - hsv.y), falling = v * (1 - hsv.y * part), rising = v * (1 - hsv.y * (1 - part));
  switch (static_cast<int>(sector)) {
    case 0:
      return {v, rising, low, 1};
    case 1:
      return {falling, v, low, 1};
    case 2:
      return {low, v, rising, 1};
    case 3:
      return {low, falling, v, 1};
    case 4:
      return {rising, low, v, 1};
    default:
      return {v, low, falling, 1};
  }
}

float MathUtil::GetDistanceOfXZSquare(const Vec3& v1, const Vec3& v2) {
  return GetCircleDistancePower(v1.x - v2.x, v1.z - v2.z);
}

bool MathUtil::IsInPolygon(const Vec3& checkPoint, std::span<const Vec3> polygonPoints) {
  bool inside = false;
  // Starting j at the last point closes the polygon. With no points the loop does not run and the
  // answer is false.
  for (size_t i = 0, j = polygonPoints.size() - 1; i < polygonPoints.size(); j = i++) {
    // Counts the edges that a line from the point towards +x crosses. Each holds its lower end.
    const Vec3 &a = polygonPoints[i], &b = polygonPoints[j];
    // Cross-multiplied to avoid dividing by the edge's z extent. That extent is negative for a
    // falling edge, hence the opposite comparison below; level edges match neither branch.
    const float height = (checkPoint.z - a.z) * (b.x - a.x), width = (checkPoint.x - a.x) * (b.z - a.z);
    if (a.z <= checkPoint.z && checkPoint.z < b.z)
      inside ^= height > width;
    else if (b.z <= checkPoint.z && checkPoint.z < a.z)
      inside ^= height < width;
  }
  return inside;
}

float MathUtil::distanceToLine(const Vec3& vpos, const Vec3& v1, const Vec3& v2) {
  constexpr float Behind = -100;
  const Vec3 line = v2 - v1, way = vpos - v1;
  // Callers must check for this negative value first, since a plain "closer than" test would
  // accept it. Past v2 nothing is cut off: the distance is to the endless line.
  if (glm::dot(line, way) < 0) return Behind;
  return glm::length(glm::cross(line, way)) / glm::length(line);
}

float TransformUtil::RotateAngle(const Vec3& v1, const Vec3& v2) {
  constexpr float Tolerance = 0.01f;
  const Vec3 from = Normalise(v1), to = Normalise(v2);
  const float cosine = glm::dot(from, to);
  // A cosine within 0.01 of 1 covers about 8 degrees, so smaller turns come back as 0, and those
  // near a half turn as 180.
  if (std::abs(cosine - 1) < Tolerance) return 0;
  if (std::abs(cosine + 1) < Tolerance) return 180;
  const float angle = glm::degrees(std::acos(cosine));
  // The sign of y tells the side: from +z to +x gives 90, from +x to +z gives 270.
  return glm::cross(from, to).y >= 0 ? angle : 360 - angle;
}

void TransformUtil::RotateTransformToDirection(SceneObject& transform, const Vec3& direction) {
  constexpr float Parallel = 0.01f;
  const Vec3 to = Normalise(Vec3(direction.x, 0, direction.z)), from = transform.LocalRotation() * Forward;
  const Vec3 axis = glm::cross(from, to);
  // For nearly parallel directions the cross product is too short to serve as an axis, so Up
  // replaces it and the angle is either 0 or 180.
  const bool isParallel = glm::length(axis) < Parallel;
  const float angle = !isParallel ? glm::degrees(std::acos(std::clamp(glm::dot(from, to), -1.0f, 1.0f)))
                      : glm::length(to - from) < Parallel ? 0.0f
                                                          : 180.0f;
  // Multiplied from the left, because axis and directions are in the parent's space, not the
  // object's own.
  transform.SetLocalRotation(AngleAxis(angle, isParallel ? Up : axis) * transform.LocalRotation());
}
