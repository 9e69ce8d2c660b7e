// What a weapon brings of its own: the sound with which it is shown in the lobby.
#pragma once

#include "engine/scene/component.h"

class WeaponColorController : public Component {
 public:
  int skillClipName = 0;  // 0: none
  void OnStarted() override;
  FIELDS(skillClipName)
};
