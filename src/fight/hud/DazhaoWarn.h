// Tells that somebody of the own side uses an ultimate.
#pragma once

class PlayerControllerManager;
struct Skill;

class DazhaoWarn {
 public:
  static void Show(const Skill& skill, PlayerControllerManager& fighter);
};
