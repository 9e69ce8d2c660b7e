// What a hint's row puts on the map: a mark to go to or to look at, and then the next hint. The row names it, as in
// "init:GuiderMoveTo".
#pragma once

#include "engine/scene/component.h"

class GuiderTrigger : public Component {
 public:
  static void Init(const std::string& name);
  static void KillEffect();  // he has hit what he was to look at
  FIELDS()

 private:
  Routine LeadTo(std::string name);
  Routine TurnTo();
  Routine WindUp();
  static inline Ref<GuiderTrigger> looksAt;  // the one whose mark is to be looked at
  Ref<SceneObject> mark, target;
};
