/*
 * Makes the name of a set of moves out of sex, weapon family or an override, loads it from the
 * shared bundle and puts it on the animator. The three choosers all end in SetOverrideController,
 * which leaves the animator alone if the set can't be had.
 */
#include "figures/QXRunTimeAnimator.h"

#include "core/Debuger.h"
#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "engine/anim/animator.h"
#include "engine/assets/bundle.h"

void QXRunTimeAnimator::SetOverrideController(const Ref<Animator>& animator, const std::string& name) {
  if (!animator || !GameCache::ControllerAssetBundle) return;
  const auto moves = GameCache::ControllerAssetBundle->Load<AnimController>(name);
  if (moves) return animator->SetController(moves);
  // Never thrown: it only carries the text to the log and the report, and the caller goes on.
  const std::runtime_error missing(name + "控制器没找到");
  Debuger::LogError("{}", missing.what());
  UtilTool::GetExceptionMsg(&missing, "QXRunTimeAnimator.SetOverrideController");
}

void QXRunTimeAnimator::SetRuntimeAnimationControllerOfPerson(const Ref<Animator>& body, int sex, int weaponType) {
  // Sex 1 with weaponType 3 gives "CO_Boy_3"; any other sex with 0 gives "CO_Girl_NoWeapon".
  SetOverrideController(
      body, Format("CO_{}_{}", sex == 1 ? "Boy" : "Girl", weaponType > 0 ? std::to_string(weaponType) : "NoWeapon"));
}

void QXRunTimeAnimator::SetBeizhanRuntimeAnimationController(const Ref<Animator>& body, int sex) {
  SetOverrideController(body, sex == 1 ? "JHBoy" : "JHGirl");
}

void QXRunTimeAnimator::SetRuntimeAnimationControllerOfWeapon(const Ref<Animator>& weapon, int weaponType,
                                                              const std::string& overrideAnimatiorName) {
  // The place in the table is the family's number, so the order matters; 9 is clamped to 7.
  constexpr const char* Moves[] = {"", "WO_JQ", "WO_JJQ", "WO_SZ", "WO_PPQ", "WO_JTL", "WO_LDP", "WO_BS"};
  SetOverrideController(weapon,
                        overrideAnimatiorName.empty() ? Moves[std::clamp(weaponType, 0, 7)] : overrideAnimatiorName);
}
