// The player's chips: what they improve, and the requests that change them. Each reply brings all pages as they are
// then, so that windows only have to draw again.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/AttributeKind.h"
#include "data/CharacterRecords.h"
#include "engine/base/json.h"
#include "net/SocketLogic.h"

class Chips {
 public:
  static constexpr int Types = 4;

  // Keeps the pages of a successful reply, then calls `done`.
  static void Ask(std::string_view command, Json request, OnReply done);
  static const CharacterRunePage* Page(int number);  // null when the player has none of that number
  static int NextPage();                             // the number of the next one to buy

  static const Attribute* AttributesOf(int chip);
  static std::string RuneProMsg(int chip);  // "移动速度+5%", a line for each attribute
  // What all chips of a page improve together; nothing that comes out at 0.
  static std::vector<std::pair<const AttributeKind*, float>> Totals(const CharacterRunePage& page);
  // Stocks that aren't worn on the page; of one type, or of all with 0. The best first.
  static std::vector<RunePageRuneItem> Stocks(const CharacterRunePage& page, int type);
};
