/*
 * Packs what each hand does into one byte and back: 0 to 180 is a stick's angle, 240 and up a
 * button, 255 an idle hand.
 */
#include "fight/link/PlayerOper.h"

namespace {
constexpr uint8_t Nothing = 255, Angles = 181, FirstButton = 240;
constexpr bool PlayerOper::* Buttons[] = {&PlayerOper::ClickAttack, &PlayerOper::ClickSkill2,
                                          &PlayerOper::ClickSkill3, &PlayerOper::ClickJump,
                                          &PlayerOper::ClickFish,   &PlayerOper::ClickMapTransmit};
}  // namespace

uint8_t PlayerOper::LeftValue() const { return ClickLeftAngle ? MoveAngle : Nothing; }

void PlayerOper::SetLeftValue(uint8_t value) {
  ClickLeftAngle = value < Angles;
  MoveAngle = ClickLeftAngle ? value : 0;
}

// A held button wins over the stick, and the first one in Buttons over the others: with ClickJump
// and ClickFish both held the byte is 240 + 3 = 243.
uint8_t PlayerOper::RightValue() const {
  for (uint8_t i = 0; i < std::size(Buttons); ++i)
    if (this->*Buttons[i]) return FirstButton + i;
  return ClickRightButton ? ObjAngle : Nothing;
}

void PlayerOper::SetRightValue(uint8_t value) {
  // A button's byte sets this too, while its angle stays 0.
  ClickRightButton = value != Nothing;
  ClickRightAngle = value < Angles;
  ObjAngle = ClickRightAngle ? value : 0;
  for (uint8_t i = 0; i < std::size(Buttons); ++i) this->*Buttons[i] = value == FirstButton + i;
}

bool PlayerOper::IsHaveOper() const {
  return std::ranges::any_of(Buttons, [this](bool PlayerOper::* button) { return this->*button; });
}
