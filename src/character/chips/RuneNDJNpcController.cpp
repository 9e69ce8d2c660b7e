#include "character/chips/RuneNDJNpcController.h"

#include "core/GameCache.h"
#include "engine/anim/animator.h"
#include "engine/assets/bundle.h"

static const RegisterComponent<RuneNDJNpcController> registered;

void RuneNDJNpcController::OnCreated() {
  if (const auto& moves = GameCache::ControllerAssetBundle)
    NDJAnimator->SetController(moves->Load<AnimController>("draw_machine"));
}

void RuneNDJNpcController::OpenNDJ() {
  NDJAnimator->Object().SetLocalPosition(Vec3(0));
  NDJAnimator->Trigger("Open");
}
