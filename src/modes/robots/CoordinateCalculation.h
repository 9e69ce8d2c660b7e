// Where robots may go, and whom they can hit. Every place is on the ground, with a way that leads there.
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
  // Of a circle, whether there is ground or not.
  static std::vector<Vec3> GetDestinationAroundPointList(Vec3 destination, float radius, int intervalDegree);

  // He is so near, can be hurt, and nothing is between them.
  static bool CheckEnemyOutsideTheShoot(const BehaviorTree& brain, const PlayerControllerManager& enemy,
                                        float checkDis);
};
