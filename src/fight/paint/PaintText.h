// Ink as letters, and where texts are kept.
#pragma once

#include <string>
#include <vector>

#include "core/TeamColours.h"

class PaintText {
 public:
  // All pictures, a letter for each pixel of every `step`th row and column: stories compare what their clients see.
  static std::string Sample(int step);
  static constexpr char Bare = 'z';
  static char LetterOf(const QxColor& ink, const std::vector<QxColor>& letters);  // `Bare` when it is none of them

  static std::string store;  // the address of what is kept on the web, with a "/" at the end
};
