// Where robots may go, whom they can hit, and whether they do. Every place is on the ground, with a way that leads
// there.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/maths.h"

class BehaviorTree;
class PlayerControllerManager;

class CoordinateCalculation {
 public:
  // The ground below a point.
  static std::optional<Vec3> CalcRaycastHitPath(const BehaviorTree& brain, Vec3 above);
  // So far away; each try that finds nothing makes it nearer.
  static std::optional<Vec3> GetNavAgentPointAround(const BehaviorTree& brain, Vec3 point, float radius, int times);
  static std::optional<Vec3> GetNavAgentPointFromVector(const BehaviorTree& brain, Vec3 forward, float degree,
                                                        float distance, int times = 10);
  // The nearest one so far from a point and as high, or any one so far away. It looks for ground below `rayHight`.
  static std::optional<Vec3> GetFitNavAgentPoint(const BehaviorTree& brain, Vec3 destination, float radius,
                                                 int intervalDegree, float rayHight);
  // The ground below points, for a look down from that height.
  static std::vector<Vec3> GetNavAgentPointList(const BehaviorTree& brain, const std::vector<Vec3>& pointList,
                                                float rayHight);
  // Of a circle, whether there is ground or not.
  static std::vector<Vec3> GetDestinationAroundPointList(Vec3 destination, float radius, int intervalDegree);

  // He is nearer than the root of `sqrDis`, can be hurt, and nothing is between them.
  static bool CheckEnemyOutsideTheShoot(const BehaviorTree& brain, const PlayerControllerManager& enemy, float sqrDis);

  // Nearer than the root of `sqrLength`; the second on the map, whatever their heights.
  static bool isBetweenDistance(Vec3 origin, Vec3 end, float sqrLength);
  static bool isBetweenDistanceXZ(Vec3 origin, Vec3 end, float sqrLength);
  static bool IsBetweenProbability(float probability);  // so often, out of 1

  static Vec3 GetRandomCoordAroundPoint(Vec3 point, float radius);  // so far away, as high
  static float GetOffsetY();  // up, so that a look down finds roofs and bridges as well as what is below them
  static Vec3 RotatorVector(Vec3 vect, float degree);  // to the left as seen from above; its length becomes 1
  static Vec3 CalcAveVector3(const std::vector<Vec3>& list);
};
