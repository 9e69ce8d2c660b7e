// The player's chips, and the requests that change them. Each reply brings all pages as they are
// then, so that windows only have to draw again.
#pragma once

#include <string_view>
#include <vector>

#include "data/CharacterRecords.h"
#include "engine/base/json.h"
#include "net/SocketLogic.h"

struct Item;

class Chips {
 public:
  static constexpr int Types = 4;

  // Keeps the pages of a successful reply, then calls `done`.
  static void Ask(std::string_view command, Json request, OnReply done);
  static const CharacterRunePage* Page(int number);  // null when the player has none of that number
  static int NextPage();                             // the number of the next one to buy

  // Stocks that aren't worn on the page; of one type, or of all with 0. The best first.
  static std::vector<RunePageRuneItem> Stocks(const CharacterRunePage& page, int type);

  // "移动速度+5%", a line for each attribute. `own`: by how much, where that isn't what its kind gives.
  static std::string Gives(const Item& chip, float own = 0);
};
