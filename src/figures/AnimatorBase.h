// What drives a model by its animator: every write goes through here, and is dropped when nothing can take it.
#pragma once

#include "engine/anim/animator.h"

class AnimationEventController;
class AppendObjectController;
class PlayerControllerManager;

class AnimatorBase : public Component {
 public:
  Ref<PlayerControllerManager> pcm;  // empty for monsters, the lobby and previews
  Ref<Animator> animator;
  Ref<AnimationEventController> animationEventController;
  Ref<AppendObjectController> appendObjectController;
  FIELDS(animator)

  void SetFloat(AnimName name, float value) { Write(name, value); }
  void SetInt(AnimName name, int value) { Write(name, value); }
  void SetBool(AnimName name, bool value) { Write(name, value); }
  void SetTrigger(AnimName name);  // in AnimatorController.cpp

 private:
  template <class T>
  void Write(AnimName name, T value) {
    if (animator) animator->Set(name, value);
  }
};
