// On a back piece with which its wearer does something: the body's animator moves its parts, too.
#pragma once

#include "engine/scene/component.h"

class SpecialAnimatorController : public Component {
 public:
  std::string ModelName = "Pendant_Book";
  FIELDS(ModelName)
  const char* Emote() const;  // the trigger of what he does; null when there is none for this model
};
