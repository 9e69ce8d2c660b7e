// What sets one kind of fight apart: a row for each FightStyle. Code asks a column, and names a style only where no
// other does the same.
#pragma once

#include <limits>
#include <span>
#include <string>

#include "core/GameEnums.h"

struct FightRules {
  static constexpr float Endless = std::numeric_limits<float>::max();
  enum class Start : uint8_t { Teams, Intro, AtOnce };  // Teams: an intro, and both teams while it loads
  enum class Return : uint8_t { TeamPad, OwnPad, Checkpoint };

  FightStyle style;
  const char* name;
  const char* menu = nullptr;  // in the list of a room's owner; null: there are other ways to it
  const char* goal = nullptr;  // what to do, in one line: while it loads, and when it begins
  int help = 0;                // row that explains it; 0: none does
  float seconds = 180;
  bool countsUp = false;  // the clock, which ends nothing then
  int kills = 0;          // that win it; 0: they don't
  int lead = 0;           // points that are a clear one; 0: nobody speaks of it
  bool hasBoard = false;  // a panel of its own says how it stands, and not the numbers beside the heads
  Start start = Start::Teams;
  Return returns = Return::TeamPad;  // of the player; brawls have pads of their own
  int music = 60036;                 // once it runs; 0: as before
  bool brawl = false;                // everybody against everybody
  bool hasMap = true;                // a small one, on the screen of who came back
  bool losersBurst = false;          // at the end
  bool alone = false;                // who has only robots around needs no fight server

  static std::span<const FightRules> All();
  static const FightRules& Of(FightStyle style);
  static std::string NameOf(FightStyle style);  // the number of one that has no name
};
