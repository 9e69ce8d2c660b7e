// The folders of src/ are floors of one house: who reads a room needs those below it, and none above.
#include <gtest/gtest.h>

#include <fstream>
#include <regex>

#include "places.h"

TEST(Floors, NoIncludeLeadsUp) {
  // Lowest floor first; the position is the rank that floorOf returns.
  const std::vector<std::string> floors = {"engine",  "core",    "data",     "ui",    "dev",       "net",
                                           "figures", "economy", "events",   "fight", "character", "modes",
                                           "social",  "lobby",   "tutorial", "login", "startup"};
  const auto floorOf = [&](const std::string& file) {
    // "data/Role.h" has rank 2, so ui with rank 3 may include it, but not the reverse. A folder
    // missing from the list gets 17, above all others: listed folders can't include it.
    return std::ranges::find(floors, file.substr(0, file.find('/'))) - floors.begin();
  };
  const std::filesystem::path source = SOURCE_FOLDER "/src";
  // Matches only quoted paths with a folder, at the start of a line; system headers don't count.
  const std::regex include("^#include \"(\\w+/.+)\"");
  for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
    const std::string file = std::filesystem::relative(entry, source).generic_string();
    // Files directly in src/ belong to no floor.
    if (!entry.is_regular_file() || file.find('/') == file.npos) continue;
    std::ifstream text(entry.path());
    std::smatch used;
    for (std::string line; std::getline(text, line);)
      if (std::regex_search(line, used, include))
        EXPECT_LE(floorOf(used[1]), floorOf(file)) << file << " includes " << used[1] << ", which stands above it";
  }
}
