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

  // In AnimatorController.cpp
  void SetFloat(AnimName name, float value);
  void SetInt(AnimName name, int value);
  void SetBool(AnimName name, bool value);
  void SetTrigger(AnimName name);
};
