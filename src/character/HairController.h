// Moves a character's hair along with its body.
#pragma once

#include "engine/anim/animator.h"

class HairController : public Component {
 public:
  Ref<Animator> animator;
  // Greets with the weapon of that kind in hand.
  void SetDZHArmsType(int weaponKind);
  void SetRun(Vec2 speed);
  void SetJump();
  void SetJumpSky();
  void SetJumpDown();
  void SetBrushMove(bool rolling);
  void SetBiShuaFire(bool swinging);  // a brush pen
  void SetJJQXL();                    // charges
  void SetJJQFire();
};
