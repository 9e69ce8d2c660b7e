// Tells that somebody of the own side begins an ultimate.
#pragma once

#include "ui/UILogic.h"

class PlayerControllerManager;
struct Skill;

class DazhaoWarn : public UISingleton<DazhaoWarn> {
 public:
  static void Show(const Skill& skill, PlayerControllerManager& pcm);
};
