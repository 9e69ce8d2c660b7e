// The skin and the eyes of a character.
#pragma once

#include <optional>

#include "engine/scene/component.h"

class PersonColorController : public Component {
 public:
  void InitWithCharactor(int characterColor, int eyeColor);  // numbers of the palettes
  void LoadSkinColor(const Colour& colour);                  // a tint over a light skin
  void LoadEyeColor(const Colour& colour);
  void ChangeColorOfAll(const Colour& willToColor);  // hair and clothes: the team's ink
  void Repaint();                                    // what was put on since

  FIELDS()

 private:
  std::optional<Colour> skin, eyes, body;
  void Paint(std::initializer_list<std::string_view> parts, const Colour& colour);
};
