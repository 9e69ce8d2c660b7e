// What a player does with sticks and buttons: a byte for each hand. Records tell what comes of it instead.
#pragma once

#include <cstdint>

struct PlayerOper {
  bool ClickLeftAngle = false, ClickRightAngle = false;  // that stick is held
  uint8_t MoveAngle = 0, ObjAngle = 0;                   // and points there, in steps of two degrees
  bool ClickRightButton = false;                         // the right hand does something
  bool ClickAttack = false, ClickSkill2 = false, ClickSkill3 = false, ClickJump = false, ClickFish = false,
       ClickMapTransmit = false;

  uint8_t LeftValue() const;
  void SetLeftValue(uint8_t value);
  uint8_t RightValue() const;
  void SetRightValue(uint8_t value);
  bool IsHaveOper() const;  // one of the buttons
};
