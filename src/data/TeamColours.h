// The inks of teams: ten schemes of three colours, and palettes for brawls and battle royale.
#pragma once

#include <cstdint>

#include "engine/base/maths.h"

// 0..255 each; what colours travel as.
struct QxColor {
  int r = 0, g = 0, b = 0, a = 0;
  bool operator==(const QxColor&) const = default;
  Colour ToColour() const { return Colour::Bytes(r, g, b, a); }
};

class TeamColours {
 public:
  static constexpr int Schemes = 10, SchemeColours = 3, DtsTeams = 12, BrawlSeats = 6;
  // Out of range: the last scheme, with a log line; the last colour.
  static QxColor GetColor(int group, int idx);
  static QxColor GetDLDQxColor(int loc);  // brawl, by seat 1..6
  static QxColor GetDTSQxColor(int idx);  // battle royale, by team
  static QxColor GetDTSPoisonColor() { return {73, 42, 8, 255}; }
};
