/*
 * Splits the text columns of guild posts and levels into lists once a row is read.
 */
#include "data/GuildRows.h"

void GuildJob::Init() {
  JobAblility.clear();
  // "3,1,2;1" gives {3, 1}, {3, 2} and {1, 0}: one entry for each parameter, or param 0 without
  // any.
  for (const Cell& piece : Cell("Ability", Ability).Split(";")) {
    const Cells parts = piece.Split(",");
    const int type = parts[0].Int();
    if (parts.size() == 1) JobAblility.push_back({type, 0});
    for (size_t i = 1; i < parts.size(); ++i) JobAblility.push_back({type, parts[i].Int()});
  }
}

void GuildLevel::Init() {
  const auto read = [](std::string_view column, const std::string& text) {
    std::vector<float> list;
    for (const Cell& piece : Cell(column, text).Split(";")) list.push_back(piece.Float());
    return list;
  };
  Exp_addList = read("Exp_add", Exp_add);
  Money_addList = read("Money_add", Money_add);
}
