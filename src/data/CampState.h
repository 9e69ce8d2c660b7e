// The battle of the two camps, as it stands for the player now. A value: whoever shows it reads it anew.
#pragma once

#include <string>
#include <utility>

#include "core/TimeAction.h"

class Json;
struct WeekendBattle;

struct CampState {
  enum Phase { Before = 0, Joining = 1, Fighting = 2, Rewards = 3 };
  int phase = Before;
  int camp = 0;  // 1 left, 2 right; 0: he hasn't joined one
  int points = 0, rank = 0;
  const WeekendBattle *left = nullptr, *right = nullptr, *own = nullptr;  // null when there are none
  DateTime joinStart, fightStart, fightEnd, end;                          // of this edition, or the next one

  static CampState Now();
  static std::string DateText(DateTime time);  // "2026.12.26"
  bool HasFunction() const;                    // his level opens it, and there is an edition
  bool MustJoin() const;                       // before he plays in a team
  // "f" the result's, "r" the rank's, "v5" that of five points
  bool Claimed(const std::string& reward) const;
  // The camps' points in a reply; `none` where it doesn't tell them.
  static std::pair<double, double> Totals(const Json& reply, double none = 0);
  bool HasWon(std::pair<double, double> totals) const;  // a draw is a win for both
};
