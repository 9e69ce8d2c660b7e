// The build puts hooks into samples full of traps: what it finds can be replaced, everything else is as it was written.
#include "engine/script/hook.h"
#include "engine/script/machine.h"
#include "engine/script/script.h"
#include "tests/Fixture.h"
#include "tests/engine/script/hooked/Nasty.h"
#include "ui/TishiSelectUI.h"

namespace nasty {
// Declared here because it is defined in hooked/Nasty.cpp.
int UseAll();
}

using nasty::Outer;
using HooksTest = ClientTest;

TEST_F(HooksTest, EveryOrdinaryMethodHasOne) {
  const char* hooked[] = {"Local.Number",   "Outer.Text",     "Outer.Inner.Depth", "Outer.Inner.Zero",
                          "Outer.Table",    "Outer.Trailing", "Outer.Unnamed",     "Outer.Inner.Core.Heart",
                          "Outer.Defaults", "Outer.Lambdas",  "Outer.Words",       "Outer.数",
                          "Outer.Hidden"};
  const char* plain[] = {"Outer.Outer", "Outer.Array", "Outer.Function", "Outer.Many",     "Outer.Template",
                         "Outer.Own",   "Outer.Right", "Outer.Never",    "Outer.Constant", "Outer.operator",
                         "Outer.Same",  "Box.Get",     "Outer.Comment"};
  // Taking away a replacement with nil changes nothing, but it fails for a name without a hook, so
  // it serves to ask whether there is one.
  for (const std::string name : hooked) EXPECT_TRUE(Scripts::Run("hotfix('" + name + "', nil)", name)) << name;
  for (const std::string name : plain) EXPECT_FALSE(Scripts::Run("hotfix('" + name + "', nil)", name)) << name;
  // Drops the complaints of the runs that were meant to fail.
  TakeLog();
}

TEST_F(HooksTest, TheRestOfTheFileIsAsItWasWritten) {
  // The terms stand in the order of the sum in UseAll. The 3 is Free(1) + 2; the 4 is the running
  // sum of {1, 2}, which is 3, and 1 from Helper.
  EXPECT_EQ(nasty::UseAll(), 5 + 1 + 2 + 3 + 1 + 1 + 4);
  Outer outer(2);
  EXPECT_EQ(outer.Text(), "a{{");
  EXPECT_EQ(outer.Unnamed(1, "", 2, {}, {}, nasty::Colour::Red), 6);
  EXPECT_EQ(outer.Defaults(), 4);
  // The joined text has 5 characters; the second literal has 2 and its closing zero.
  EXPECT_EQ(outer.Words(), 5 + 3);
  EXPECT_EQ(outer.Branches(true), 2);
  EXPECT_EQ(*outer.Move(std::make_unique<int>(1), 2), 3);

  EXPECT_TRUE(Scripts::Run(R"(
    hotfix('Outer.数', function(self, n) return original(self, n) + 1 end)
    hotfix('Outer.Unnamed', function(self, a, b, c, d, e, f) return a + #b + c + d[1] + f end)
  )",
                           "test.lua"));
  EXPECT_EQ(outer.数(4), 9);
  // 1 + 2 + 3 + 4 + 1: the text counts with its length, and Green reaches the script as the number
  // 1.
  EXPECT_EQ(outer.Unnamed(1, "ab", 3, {4}, {}, nasty::Colour::Green), 11);
}

TEST_F(HooksTest, TheGameRunsOnWithEveryMethodReplaced) {
  std::string text = "calls = 0";
  for (const Hook& hook : AllHooks())
    text += std::string(" hotfix('") + hook.name + "', function(...) calls = calls + 1 return original(...) end)";
  ASSERT_TRUE(Scripts::Run(text, "all.lua"));
  // Comes after the patches, so that building the interface goes through them too.
  MakeInterface();
  int sure = 0;
  TishiSelectUI::Show("确定要退出吗？", [&] { ++sure; });
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(TishiSelectUI::Instance); }));
  RunSeconds(0.7);
  EXPECT_TRUE(Press("Canvas/UIParent/TishiSelect(Clone)/Root/OK"));
  RunSeconds(0.7);
  EXPECT_EQ(sure, 1);
  EXPECT_FALSE(TishiSelectUI::Instance);
  // Without this the test would pass even if the replacements were never called.
  EXPECT_TRUE(Scripts::Run("assert(calls > 50, 'only ' .. calls)", "all.lua"));
}
