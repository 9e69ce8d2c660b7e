// Sparks where a reward was claimed. What one has got is shown after them.
#pragma once

#include "core/Reply.h"

class SceneObject;

class OpenGift {
 public:
  // For the request that claims it: they fly once the servers have agreed.
  static OnReply On(const Ref<SceneObject>& claimed);
  // At once, unless something is being claimed.
  static void Then(std::function<void()> show);
};
