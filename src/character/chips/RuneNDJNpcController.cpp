/*
 * Plays the capsule machine's opening: OnCreated sets the override controller, and OpenNDJ puts
 * the animator at its local origin before firing the trigger.
 */
#include "character/chips/RuneNDJNpcController.h"

#include "engine/anim/animator.h"
#include "engine/render/renderers.h"
#include "figures/QXRunTimeAnimator.h"

static const RegisterComponent<RuneNDJNpcController> registered;

void RuneNDJNpcController::OnCreated() { QXRunTimeAnimator::SetOverrideController(NDJAnimator, "draw_machine"); }

void RuneNDJNpcController::OpenNDJ() {
  NDJAnimator->Object().SetLocalPosition(Vec3(0));
  NDJAnimator->Trigger("Open");
}
