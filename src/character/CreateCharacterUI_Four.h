// Where a new account makes its character.
#pragma once

#include <string>

class CreateCharacterUI_Four {
 public:
  static void Show(const std::string& username);
};
