/*
 * Finds places for robots by guessing points and testing them. The guesses come from an angle and
 * a distance, as a ring, a line or a single random direction; CalcRaycastHitPath then drops each
 * to the floor and keeps it only if the robot can walk there from where it stands. The searches
 * shorten the distance with each failed try, and give nothing when all fail. The rest are small
 * tests of distance, sight and chance that keep no state.
 */
#include "modes/robots/CoordinateCalculation.h"

#include <numeric>

#include "core/SettingUtil.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "modes/robots/BehaviorTree.h"

Vec3 CoordinateCalculation::GetRandomCoordAroundPoint(Vec3 point, float radius) {
  return point + AngleAxis(Random::Range(0.0f, 360.0f), Up) * Forward * radius;
}

float CoordinateCalculation::GetOffsetY() {
  const int chance = Random::Range(0, 100);
  // Read from the highest bound down, as the first that fits wins: 83 fails the first and gives
  // 20, 31 gives 5, and 30 gives 0.
  return chance > 85 ? 50 : chance > 80 ? 20 : chance > 50 ? 10 : chance > 30 ? 5 : 0;
}

// The length of `vect` is lost, so callers multiply by their own distance afterwards.
Vec3 CoordinateCalculation::RotatorVector(Vec3 vect, float degree) { return AngleAxis(-degree, Up) * Normalise(vect); }

Vec3 CoordinateCalculation::CalcAveVector3(const std::vector<Vec3>& list) {
  // An empty list gives the origin, as there would be a division by zero.
  return list.empty() ? Vec3(0) : std::accumulate(list.begin(), list.end(), Vec3(0)) / static_cast<float>(list.size());
}

std::optional<Vec3> CoordinateCalculation::CalcRaycastHitPath(const BehaviorTree& brain, Vec3 above) {
  const Hit ground = Physics::Ray(above, -Up, 100, SettingUtil::floorRayLayer);
  // Floor alone isn't enough: a roof without a way up is refused, and the answer depends on where
  // the robot is now.
  if (!ground || !brain.CalculatePath(brain.Position(), ground.point)) return {};
  return ground.point;
}

std::optional<Vec3> CoordinateCalculation::GetNavAgentPointAround(const BehaviorTree& brain, Vec3 point, float radius,
                                                                  int times) {
  // Radius 8 in 4 tries gives 8, 6, 4 and 2, each in a new random direction. It stops before 0, so
  // the point itself is never tried.
  for (int i = times; i > 0; --i) {
    const Vec3 place = GetRandomCoordAroundPoint(point, radius * static_cast<float>(i) / static_cast<float>(times));
    if (const auto found = CalcRaycastHitPath(brain, place + Up * 10.0f)) return found;
  }
  return {};
}

std::optional<Vec3> CoordinateCalculation::GetNavAgentPointFromVector(const BehaviorTree& brain, Vec3 forward,
                                                                      float degree, float distance, int times) {
  const Vec3 way = RotatorVector(forward, degree);
  // Here the direction stays and only the distance shrinks, 10 metres in 10 tries being 10, 9 and
  // so on to 1; the height of the look down is drawn anew for each.
  for (int i = times; i > 0; --i) {
    const Vec3 place = brain.Position() + way * (distance * static_cast<float>(i) / static_cast<float>(times));
    if (const auto found = CalcRaycastHitPath(brain, place + Up * GetOffsetY())) return found;
  }
  return {};
}

std::vector<Vec3> CoordinateCalculation::GetDestinationAroundPointList(Vec3 destination, float radius,
                                                                       int intervalDegree) {
  std::vector<Vec3> places;
  // The division drops the remainder: 90 gives four places, at 45, 135, 225 and 315 degrees, but
  // 100 gives three and leaves a wider gap. The interval must be above 0.
  for (int i = 0; i < 360 / intervalDegree; ++i)
    places.push_back(destination + RotatorVector(Right, static_cast<float>(45 + i * intervalDegree)) * radius);
  return places;
}

std::vector<Vec3> CoordinateCalculation::GetNavAgentPointList(const BehaviorTree& brain,
                                                              const std::vector<Vec3>& pointList, float rayHight) {
  std::vector<Vec3> places;
  // `rayHight` is a height in the world, not above the point. Points that fail are left out, so an
  // index here needn't match one in `pointList`.
  for (const Vec3& point : pointList)
    if (const auto place = CalcRaycastHitPath(brain, {point.x, rayHight, point.z})) places.push_back(*place);
  return places;
}

std::optional<Vec3> CoordinateCalculation::GetFitNavAgentPoint(const BehaviorTree& brain, Vec3 destination,
                                                               float radius, int intervalDegree, float rayHight) {
  constexpr float Level = 0.3f;
  std::optional<Vec3> any, nearest;
  const auto far = [&](Vec3 place) { return glm::distance(place, brain.Position()); };
  const std::vector<Vec3> circle = GetDestinationAroundPointList(destination, radius, intervalDegree);
  for (const Vec3& place : GetNavAgentPointList(brain, circle, rayHight)) {
    any = place;
    // Nearest to the robot, not to the destination. With the destination at height 2, a place at
    // 2.2 counts as level and one at 2.4 doesn't; `any` keeps the last place found, for when none
    // is level.
    if (std::abs(place.y - destination.y) < Level && (!nearest || far(place) < far(*nearest))) nearest = place;
  }
  return nearest ? nearest : any;
}

bool CoordinateCalculation::CheckEnemyOutsideTheShoot(const BehaviorTree& brain, const PlayerControllerManager& enemy,
                                                      float sqrDis) {
  // From 1 metre above its own feet to 0.7 above his. The ray is as long as that way, so walls
  // behind him don't matter, and it is cast only once the cheaper tests have passed.
  const Vec3 eyes = brain.Position() + Up, way = enemy.Position() + Up * 0.7f - eyes;
  return BehaviorTree::IsFair(enemy) && isBetweenDistance(enemy.Position(), brain.Position(), sqrDis) &&
         !Physics::Ray(eyes, way, glm::length(way), SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
}

bool CoordinateCalculation::isBetweenDistance(Vec3 origin, Vec3 end, float sqrLength) {
  const Vec3 way = end - origin;
  // Compares squares to spare the root, and the limit itself is outside: with 25, a distance of
  // 4.9 holds and 5 doesn't.
  return glm::dot(way, way) < sqrLength;
}

bool CoordinateCalculation::isBetweenDistanceXZ(Vec3 origin, Vec3 end, float sqrLength) {
  return isBetweenDistance({origin.x, 0, origin.z}, {end.x, 0, end.z}, sqrLength);
}

// 0.3 holds about three times in ten, and 0 never.
bool CoordinateCalculation::IsBetweenProbability(float probability) { return Random::Range(0.0f, 1.0f) < probability; }
