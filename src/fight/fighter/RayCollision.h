// What a fighter stands on or leans against.
#pragma once

#include "engine/base/maths.h"
#include "fight/fighter/FightEnums.h"

struct RayCollision {
  CollisionDirction collisionDirction = CollisionDirction::无;
  Vec3 rayHitPoint{0}, rayHitNormal = Up;
};
