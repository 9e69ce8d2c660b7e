// Letters, drawn on demand at the size in which the screen shows them.
#pragma once

#include "engine/render/atlas.h"

struct Glyph {
  AtlasPlace place;
  Vec2 offset{0};  // from the pen to the upper left corner, pixels, y up
  Vec2 size{0};    // pixels
};

class Font {
 public:
  // In pixels. Letters of an outline lie under the plain ones and are wider by `outline` on each side.
  static const Glyph& Get(char32_t character, int size, int outline, bool bold);
  // For a letter height of 1.
  static float Advance(char32_t character);
  static float Ascent();
  static float Descent();  // below the line, positive
};
