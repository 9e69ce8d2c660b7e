// Which moves a figure and its weapon have: animators come without any, and get the set that fits.
#pragma once

#include <string>

#include "engine/base/ref.h"

class Animator;

class QXRunTimeAnimator {
 public:
  // Nothing changes without an animator, or when nobody has a set of that name.
  static void SetOverrideController(const Ref<Animator>& animator, const std::string& name);
  // `weaponType`: 1 to 7 for the families of weapons, 0 with empty hands.
  static void SetRuntimeAnimationControllerOfPerson(const Ref<Animator>& body, int sex, int weaponType);
  // Of who waits for a fight, or shows what one does with others.
  static void SetBeizhanRuntimeAnimationController(const Ref<Animator>& body, int sex);
  // `overrideAnimatiorName`: the set that it has instead of its family's.
  static void SetRuntimeAnimationControllerOfWeapon(const Ref<Animator>& weapon, int weaponType,
                                                    const std::string& overrideAnimatiorName);
};
