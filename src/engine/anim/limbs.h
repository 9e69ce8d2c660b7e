// Inverse kinematics: hands and feet that reach for a place. Solved after the animation, before anything looks at the
// figure. Switched off, they leave the bones to the animation again.
#pragma once

#include "engine/scene/component.h"

// Turns a bone after the animation did. A bone that no clip drives gets its own turn back first, so that nothing adds
// up from frame to frame.
class BoneTurn {
 public:
  void Restore(SceneObject& bone);
  void Keep(const SceneObject& bone);  // after the last turn of this frame

 private:
  Quat before{1, 0, 0, 0}, after{0, 0, 0, 0};
};

// Bends the joint between `root` and `tip` so that the tip reaches the target. Weights are 0 (animation) to 1.
class TwoBoneLimb : public Component {
 public:
  Ref<SceneObject> root, joint, tip, target;
  Ref<SceneObject> hint;  // the joint points there; without it, it bends as the animation does
  float positionWeight = 1, rotationWeight = 0;

  void Solve();
  void OnEnabled() override;
  void OnDisabled() override;
  FIELDS(root, joint, tip, target, hint, positionWeight, rotationWeight)

 private:
  void Restore();
  BoneTurn rootTurn, jointTurn, tipTurn;
};

// Turns the `length` parents of the tip, nearest first, until it reaches the target.
class Chain : public Component {
 public:
  Ref<SceneObject> tip, target;
  int length = 3;
  float weight = 1;

  void Solve();
  void OnEnabled() override;
  void OnDisabled() override;
  FIELDS(tip, target, length, weight)

 private:
  std::vector<SceneObject*> Restore();
  std::vector<BoneTurn> turns;
};

// A short swing of a bone after a hit, which fades by itself. `direction` is the way of what hit it.
void HitReaction(Ref<SceneObject> bone, Vec3 direction, float strength, float seconds = 0.3f);
