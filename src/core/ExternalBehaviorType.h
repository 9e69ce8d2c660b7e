// The names of the robots' tree assets.
#pragma once

struct ExternalBehaviorType {
  static constexpr const char *BehaviorDtsStep1 = "BehaviorDtsStep1", *BehaviorDtsStep2 = "BehaviorDtsStep2",
                              *BehaviorAIMoveAttack = "BehaviorAIMoveAttack";  // that of every robot
};
