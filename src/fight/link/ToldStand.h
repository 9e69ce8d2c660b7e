// One fighter as the records of a fight tell him, in whole numbers. Clients and the fight server go through the same
// lists, each with its own way to write or read a value: a new one is a member, and a word in one of them.
#pragma once

#include <array>
#include <cstdint>

#include "fight/link/ToldSkills.h"

struct ToldStand {
  using Place = std::array<int16_t, 3>;  // hundredths of a metre

  Place place{}, target{};
  uint8_t moveAngle = 255, figureAngle = 0, heading = 0;
  uint8_t state = 0;  // action and jump, four bits each
  bool noInk = false, enemyInk = false, fish = false;
  uint8_t skill = 0, step = 0, pitch = 0, stroke = 0, charge = 0;

  SkillState Action() const { return static_cast<SkillState>(state & 15); }
  bool Acts() const { return Action() != SkillState::None; }

  // In each record.
  static void Usual(auto& stand, auto&& tell) {
    tell(stand.moveAngle);
    tell(stand.figureAngle);
    tell(stand.heading);
    tell(stand.state);
  }
  // While he does something.
  static void OfAction(auto& stand, auto&& tell) {
    tell(stand.skill);
    tell(stand.step);
    tell(stand.pitch);
    if (stand.Action() == SkillState::大跳跃) tell(stand.target);
    if (TellsStroke(stand.skill, stand.Action())) tell(stand.stroke);
    if (TellsCharge(stand.skill, stand.Action())) tell(stand.charge);
  }
};
