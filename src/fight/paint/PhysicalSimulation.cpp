/*
 * Lays rays in the thing's own space when it starts, then turns and moves them to its pose for
 * each query. The init methods all end in Lay, which stores rays and mask together; the queries
 * read both and change neither. The subclasses differ in SetRayInfoList, so their settings and
 * boundSize have to be in place before an init method runs.
 */
#include "fight/paint/PhysicalSimulation.h"

#include "core/SettingUtil.h"
#include "fight/paint/QXFight.h"

void PhysicalSimulationRay::Lay(Vec3 scale, LayerMask mask) {
  // The scale is multiplied in per axis here, so a thing that grows later needs another init.
  rays = SetRayInfoList(scale * boundSize);
  rayLayerValue = mask;
}

void PhysicalSimulationRay::OnInitWithColliderAndLayer(int selfLayer, Vec3 scale, std::optional<LayerMask> mask) {
  Lay(scale, mask ? *mask : QXFight::WillRayForEffect(selfLayer));
}
void PhysicalSimulationRay::OnInitBrushWithColliderAndLayer(int selfLayer, Vec3 scale) {
  Lay(scale, QXFight::WillRayForBrush(selfLayer));
}
void PhysicalSimulationRay::OnInitWithColliderFloorLayer(Vec3 scale) { Lay(scale, SettingUtil::floorRayLayer); }

Hit PhysicalSimulationRay::isCollisionToOther(Vec3 position, Quat rotation) const {
  for (const Ray& ray : rays)
    if (const Hit hit =
            Physics::Ray(position + rotation * ray.start, rotation * ray.direction, ray.length, rayLayerValue))
      return hit;
  return {};
}

// What lies across its way would be felt in more places by a faster machine.
Hit PhysicalSimulationRay::isCollisionOnWay(Vec3 from, Vec3 to, Quat rotation) const {
  const Vec3 ahead = rotation * Forward;
  // The rays start level with the centre at `from` and end at the front edge at `to`. A box 1 deep
  // that moved 2 casts 2 + 1 - 0.5 = 2.5.
  const float step = glm::distance(from, to);
  Hit first;
  for (const Ray& ray : rays) {
    if (ray.direction.x != 0 || ray.direction.y != 0) continue;
    const Vec3 start = ray.direction.z > 0 ? ray.start : -ray.start;  // those that look back: the edge opposite
    const Vec3 beside(start.x, start.y, 0);
    const Hit hit = Physics::Ray(from + rotation * beside, ahead, step + ray.length + start.z, rayLayerValue);
    // All these rays start in one plane and run parallel, so their distances can be compared.
    if (hit && (!first || hit.distance < first.distance)) first = hit;
  }
  return first;
}

Hit PhysicalSimulationRay::isCollisionAfter(Vec3 step, Vec3 position, Quat rotation) const {
  // The line that the centre travelled goes first, since what it crossed was met before anything
  // at the new position.
  const Hit passed = Physics::Ray(position - step, step, glm::length(step), rayLayerValue);
  return passed ? passed : isCollisionToOther(position, rotation);
}

std::vector<PhysicalSimulationRay::Ray> BoxPhysical::SetRayInfoList(Vec3 size) const {
  // Both faces, and what fits in between.
  const auto places = [this](float extent) {
    std::vector<float> made;
    // An extent of 1.2 with spacing 0.5 gives -0.6, -0.1 and 0.6: the last gap may be wider than
    // the spacing, but less than twice as wide. The spacing must be above zero.
    const int steps = std::max(static_cast<int>(extent / posDistanceVeryRay), 1);
    for (int i = 0; i < steps; ++i) made.push_back(static_cast<float>(i) * posDistanceVeryRay - extent / 2);
    made.push_back(extent / 2);
    return made;
  };
  const std::vector<float> x = places(size.x), y = places(size.y), z = places(size.z);
  std::vector<Ray> rays;
  for (const float right : x)
    for (const float up : y) rays.push_back({{right, up, -size.z / 2}, Forward, size.z + rayDistance});
  for (const float up : y)
    for (const float ahead : z) rays.push_back({{-size.x / 2, up, ahead}, Right, size.x + rayDistance});
  return rays;
}

std::vector<PhysicalSimulationRay::Ray> LittleBoxPhysical::SetRayInfoList(Vec3 size) const {
  const Vec3 corner = size / 2.0f;
  std::vector<Ray> there, back;
  for (const int axis : {2, 1, 0}) {
    if (axis == 0 && !IsBox) break;
    Vec3 start = corner, along(0);
    start[axis] = -corner[axis];
    along[axis] = 1;
    there.push_back({start, along, size[axis]});
    back.push_back({corner, -along, size[axis]});
  }
  // The rays back come last, so they are asked after all those there have missed.
  there.insert(there.end(), back.begin(), back.end());
  return there;
}

std::vector<PhysicalSimulationRay::Ray> ShperePhysical::SetRayInfoList(Vec3 size) const {
  std::vector<Ray> into, out;
  for (const float pitch : {0.0f, 135.0f, 270.0f})
    for (const float yaw : {0.0f, 135.0f, 270.0f}) {
      // The y and z of the size play no part, so a ball scaled unevenly follows its x.
      const Vec3 way = AngleAxis(pitch, Right) * (AngleAxis(yaw, Up) * Forward);
      into.push_back({way * size.x, -way, size.x});
      out.push_back({Vec3(0), way, size.x});
    }
  into.insert(into.end(), out.begin(), out.end());
  return into;
}
