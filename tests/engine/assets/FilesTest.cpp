/*
 * Checks that saves are whole or not there, that names from outside can't lead out of their
 * folder, and that listings keep to it. The tests work with real files below Files::Data().
 */
#include "engine/assets/files.h"

#include <gtest/gtest.h>

#include "tests/Killed.h"

namespace {

TEST(FilesTest, AKillInTheMiddleOfASaveLeavesAWholeFile) {
  const std::string file = Files::Data() + "/saves/map.txt";
  constexpr size_t size = 300'000;
  for (int round = 0; round < 10; ++round) {
    RunAndKill(
        [&] {
          // Saves without end, each time full of the next letter, so there is always a write for
          // the kill to hit.
          for (char letter = 'a';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1))
            Files::Write(file, std::string(size, letter));
        },
        [&] { return Files::Exists(file); });
    const auto text = Files::ReadText(file);
    ASSERT_TRUE(text);
    // One letter throughout and the full length: a cut file or a mix of two saves would differ.
    ASSERT_EQ(*text, std::string(size, text->at(0)));
  }
  // A player may choose such a name himself. Clearing up must take the leftovers of killed saves
  // and leave this one.
  Files::Write(Files::Data() + "/saves/map.new", "his own");
  Files::RemoveUnfinished();
  EXPECT_EQ(Files::List(Files::Data(), true), (std::vector<std::string>{"saves/map.new", "saves/map.txt"}));
}

TEST(FilesTest, NamesFromOutsideStayBelowTheirFolder) {
  // Two dots matter only as a whole part of the path, so "a..b" is a plain name.
  for (const char* name : {"map.txt", "UI/Icons/gold.rs", "BoOm shuiqi qiu", "地图/港口.txt", "a..b"})
    EXPECT_TRUE(Files::IsSafeRelative(name)) << name;
  for (const char* name : {"", "/etc/passwd", "..", "../map.txt", "maps/../../map.txt", "maps//a", "maps/", "./a",
                           "C:/a", "..\\a", "a\nb", "\xff\xfe"})
    EXPECT_FALSE(Files::IsSafeRelative(name)) << name;
}

TEST(FilesTest, ListsOnlyWhatLiesInTheFolder) {
  const std::string folder = Files::Data() + "/maps";
  Files::Write(folder + "/own/b.txt", "b");
  Files::Write(folder + "/a.txt", "a");
  Files::Write(Files::Data() + "/secret.txt", "s");
  // The target is read from the link's own folder, so the link does lead to a real file outside,
  // and still must not be listed.
  std::filesystem::create_symlink("../secret.txt", folder + "/link.txt");
  EXPECT_EQ(Files::List(folder), std::vector<std::string>{"a.txt"});
  EXPECT_EQ(Files::List(folder, true), (std::vector<std::string>{"a.txt", "own/b.txt"}));
}

}  // namespace
