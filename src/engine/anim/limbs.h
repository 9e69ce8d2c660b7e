// Inverse kinematics: hands and feet that reach for a place.
#pragma once

#include "engine/scene/component.h"

// Bends the joint between `root` and `tip` so that the tip reaches the target.
class TwoBoneLimb : public Component {
 public:
  Ref<SceneObject> root, joint, tip, target, hint;
  float positionWeight = 1, rotationWeight = 0;
  FIELDS(root, joint, tip, target, hint, positionWeight, rotationWeight)
};

// A chain from this object's `tip` up over `length` parents.
class Chain : public Component {
 public:
  Ref<SceneObject> tip, target;
  int length = 3;
  float weight = 1;
  FIELDS(tip, target, length, weight)
};

// A short swing of a bone after a hit, which fades by itself.
void HitReaction(Ref<SceneObject> bone, Vec3 direction, float strength, float seconds = 0.3f);
