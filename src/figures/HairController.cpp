/*
 * Passes what the body does on to the animator of the head piece, so that hair and hat move along.
 * Lasting states go out as bools and numbers, single events as triggers, and Paint colours the
 * shapes by name. The type is remembered to restore it when the object is enabled again, speed and
 * MatchRoomWalk to skip writes that change nothing.
 */
#include "figures/HairController.h"

#include "engine/render/renderers.h"
#include "figures/QXRunTimeAnimator.h"

static const RegisterComponent<HairController> registered;

static constexpr int NoArms = 10100;  // Subtype2 of the weapons counts from here

void HairController::OnCreated() {
  animator = Get<Animator>();
  // The name of the enum value is the name asked for, so renaming a value changes what is looked
  // up.
  if (hairAnimatorController != HairAnimatorController::无)
    QXRunTimeAnimator::SetOverrideController(animator, std::string(EnumName(hairAnimatorController)));
}

// An animator that was out of sight has forgotten everything.
void HairController::OnEnabled() {
  // Back to what a fresh animator holds; otherwise SetRun would take an unchanged speed for
  // already written and skip it.
  mSpeed = Vec2(0);
  MatchRoomWalk = 0;
  if (MHAType != HairAnimationType{}) SetAnimationType(MHAType);
}

void HairController::Paint(std::string_view part, const Colour& colour) const {
  for (const Ref<MeshVisual>& shape : Object().AllBelow<MeshVisual>())
    if (shape->Name() == part) shape->OwnMaterial().Set("_Color", colour);
}
void HairController::SetSkinColor(const Colour& colour) { Paint("Skin", colour); }
void HairController::SetHairColor(const Colour& colour) { Paint("Team", colour); }
void HairController::ShowHideSkins(bool show) {
  // The object stays enabled, so its animator goes on and OnEnabled has nothing to restore.
  for (const Ref<Visual>& shape : Object().AllBelow<Visual>()) shape->visible = show;
}

void HairController::SetMHAType(HairAnimationType type) {
  MHAType = type;
  SetAnimationType(type);
}
// Writes without remembering; what should outlast a disabling goes through SetMHAType.
void HairController::SetAnimationType(HairAnimationType aType) { SetInt("HAType", static_cast<int>(aType)); }
void HairController::SetArmType(int aType) { SetInt("ArmType", aType); }

void HairController::SetRun(Vec2 speed) {
  if (speed == mSpeed) return;
  mSpeed = speed;
  SetFloat("xSpeed", speed.x);
  SetFloat("zSpeed", speed.y);
}
void HairController::SetMatchRoomWalk(float way) {
  if (way == MatchRoomWalk) return;
  MatchRoomWalk = way;
  SetFloat("bzWalk", way);
}
void HairController::SetWalk(bool walk) { SetBool("Walk", walk); }
void HairController::SetJump() { SetTrigger("Jump"); }
void HairController::SetJumpSky() { SetTrigger("JumpSky"); }
void HairController::SetJumpDown() { SetTrigger("JumpDown"); }

void HairController::SetBrushMove(bool move) { SetBool("IsBrushMove", move); }
void HairController::SetGunFire(bool fire) { SetBool("GunFire", fire); }
void HairController::SetBiShuaFire(bool fire) { SetBool("BsFire", fire); }
void HairController::SetJTLFire(bool fire) { SetBool("JTLFire", fire); }
void HairController::SetJJQXL() { SetTrigger("JJQXL"); }
void HairController::SetJJQFire() { SetTrigger("JJQFire"); }
void HairController::SetLDPFire() { SetTrigger("LDPFire"); }
void HairController::SetFenghou() { SetTrigger("Fenghou"); }
void HairController::SetHuojiang() { SetTrigger("Huojiang"); }
void HairController::SetThrow() { SetTrigger("Throw"); }

void HairController::SetWin() { SetTrigger("Win"); }
void HairController::SetLose() { SetTrigger("Lose"); }
void HairController::SetDZHArmsType(int armsType) {
  // A weapon of 10103 gives 3. The number goes first, so that it is in place when the trigger is
  // taken.
  SetInt("DZHWeaponType", armsType - NoArms);
  SetTrigger("DaZhaoHu");
}
void HairController::setZJSPos(int armsType, int pos) {
  // Arm type and position come before the trigger for the same reason.
  SetArmType(armsType - NoArms);
  SetFloat("ZJSpos", static_cast<float>(pos));
  SetTrigger("zhanjiesai");
}
