// The inks of teams: ten schemes of three colours, and palettes for brawls and battle royale.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/fields.h"

// 0..255 each; what colours travel as. As ink, all 0 is none, and alpha doesn't count.
struct QxColor {
  int r = 0, g = 0, b = 0, a = 0;
  FIELDS(r, g, b, a)
  bool operator==(const QxColor&) const = default;
  static constexpr bool isEsqualBetween(const QxColor& one, const QxColor& other) {
    return one.r == other.r && one.g == other.g && one.b == other.b;
  }
  constexpr bool isNonColor() const { return !r && !g && !b; }
  Colour ToColor() const { return Colour::Bytes(r, g, b, a); }
  std::string ToString() const;  // "255,0,0,255"
  // Of four numbers the last is ignored; any other count is no colour at all. Nothing when they are no numbers.
  static std::optional<QxColor> FromText(std::string_view text);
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
