/*
 * Turns calls into parameters and triggers of `animator`, which must be set before the first call,
 * as nothing checks it.
 */
#include "character/HairController.h"

void HairController::SetDZHArmsType(int weaponKind) {
  constexpr int FirstKind = 10100;
  // Kind 10102 becomes 2. The number is set before the trigger, so that it is there when the
  // greeting begins.
  animator->Set("DZHWeaponType", weaponKind - FirstKind);
  animator->Trigger("DaZhaoHu");
}

void HairController::SetRun(Vec2 speed) {
  animator->Set("xSpeed", speed.x);
  // The second part of the flat speed is the depth, z.
  animator->Set("zSpeed", speed.y);
}
void HairController::SetJump() { animator->Trigger("Jump"); }
void HairController::SetJumpSky() { animator->Trigger("JumpSky"); }
void HairController::SetJumpDown() { animator->Trigger("JumpDown"); }
void HairController::SetBrushMove(bool rolling) { animator->Set("IsBrushMove", rolling); }
void HairController::SetBiShuaFire(bool swinging) { animator->Set("BsFire", swinging); }
void HairController::SetJJQXL() { animator->Trigger("JJQXL"); }
void HairController::SetJJQFire() { animator->Trigger("JJQFire"); }
