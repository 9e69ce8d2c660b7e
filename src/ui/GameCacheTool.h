// Checks before a request is sent. They tell the player why not.
#pragma once

#include <string_view>

class GameCacheTool {
 public:
  static bool CheckResource(int itemid, int num);
  static bool CheckResource(std::string_view cost);  // "2;100": a hundred diamonds
  // Letters, digits, Chinese characters and "-" only.
  static bool isLegalNumber(std::string_view str);
  static bool IsChineseLetter(char32_t code);
};
