// Fills the tables of the game from the texts of the data bundle.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"

struct TableFault {
  std::string asset;
  int line;  // 0: the whole table
  std::string what;
};

class DataTables {
 public:
  // The text of a table, or nothing when there is none.
  using Source = std::function<std::optional<std::string>(std::string_view asset)>;

  // Every table in its order. Ends at the first fault: tables before it are filled, later ones keep what they have.
  static std::optional<TableFault> Load(const Source& source);
  // For patches that bring a table which the data bundle doesn't have: `place` is its member of GameCache. False, with
  // a log line, when there is no such place or a row is faulty.
  static bool FillSpare(const std::string& place, const std::string& text);
  // Goes on after faults, and returns all of them. Also tries the tables that are read later.
  static std::vector<TableFault> Check(const Source& source);

  // The tables by name, with their columns; null for those with a form of their own. Also those that are read later.
  // "MapEvacuatePos" stands for one table for each map, whose number follows its name.
  static std::vector<std::pair<std::string_view, const Type*>> All();
};
