// What single kinds of fights add to the screen.
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "fight/hud/FightingUI.h"

namespace {

// Each part of a panel that stands for a side, in its colour: "Left/Score", "Right/Score".
void PaintSides(UIWrapper& panel, std::initializer_list<const char*> parts) {
  const RoomInfo& room = *GameCache::RoomInfo;
  for (const auto& [side, colour] : {std::pair("Left", room.LeftColor), {"Right", room.RightColor}})
    for (const char* part : parts) panel[Format("{}{}", side, part)]->SetImageColor(colour.ToColour().Alpha(1));
}

}  // namespace

// Transport: how far each side has pushed the car, from the middle to its end of the bar.

void FightingUI::TransportUIInit(int leftValue, int rightValue) {
  UIWrapper& bar = *(*Window())["TransportTopUI"];
  bar.Show();
  PaintSides(bar, {"Image", "Mark", "LittleMark"});
  ChangeMarkText(leftValue, rightValue);
}

void FightingUI::ChangeMarkText(int leftValue, int rightValue) {
  constexpr float Start = 23.5f, End = 246;  // of a half, beside the middle
  UIWrapper& bar = *(*Window())["TransportTopUI"];
  for (const auto& [side, value, sign] : {std::tuple("Left", leftValue, -1.0f), {"Right", rightValue, 1.0f}}) {
    bar[Format("{}Text", side)]->SetText(std::to_string(value));
    SceneObject& mark = bar[Format("{}LittleMark", side)]->Object();
    mark.SetLocalPosition({sign * (End - (End - Start) * static_cast<float>(value) / 100), mark.LocalPosition().y, 0});
  }
}
