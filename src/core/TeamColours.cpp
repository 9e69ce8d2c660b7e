/*
 * Holds the ink tables and reads colours from text. The lookups go through Nearest, which cuts the
 * index to the table, so a wrong team, seat or colour number still gives an ink. Texts are split
 * at commas, ASCII or full-width.
 */
#include "core/TeamColours.h"

#include "engine/base/log.h"

namespace {

const RegisterStruct<QxColor> colours;

// One row for each scheme. A row fewer than Schemes would still compile and leave a scheme of all
// zeros, which counts as no ink.
constexpr QxColor PlanColors[TeamColours::Schemes][TeamColours::SchemeColours] = {
    {{236, 108, 195, 255}, {87, 198, 72, 255}, {249, 209, 0, 255}},
    {{236, 89, 155, 255}, {8, 188, 186, 255}, {246, 241, 0, 255}},
    {{238, 96, 201, 255}, {231, 198, 1, 255}, {10, 111, 245, 255}},
    {{233, 150, 33, 255}, {26, 23, 210, 255}, {186, 231, 40, 255}},
    {{167, 194, 12, 255}, {186, 6, 204, 255}, {247, 101, 234, 255}},
    {{39, 183, 171, 255}, {233, 165, 28, 255}, {176, 72, 241, 255}},
    {{36, 180, 229, 255}, {236, 143, 2, 255}, {247, 101, 234, 255}},
    {{36, 180, 229, 255}, {221, 190, 24, 255}, {73, 223, 10, 255}},
    {{76, 9, 221, 255}, {238, 165, 1, 255}, {8, 229, 199, 255}},
    {{63, 49, 208, 255}, {183, 208, 2, 255}, {249, 209, 0, 255}},
};

constexpr QxColor DLDPlanColors[TeamColours::BrawlSeats] = {
    {178, 17, 249, 255}, {255, 124, 63, 255}, {22, 6, 241, 255},
    {6, 241, 201, 255},  {158, 240, 67, 255}, {244, 204, 38, 255},
};

constexpr QxColor DTSPlanColors[TeamColours::DtsTeams] = {
    {235, 139, 253, 255}, {137, 0, 241, 255}, {22, 6, 241, 255},    {6, 155, 241, 255},
    {6, 241, 201, 255},   {120, 241, 6, 255}, {243, 16, 131, 255},  {97, 232, 106, 255},
    {241, 147, 6, 255},   {233, 241, 6, 255}, {229, 231, 207, 255}, {253, 48, 18, 255},
};

// N comes from the table itself, so the bounds follow its size.
template <size_t N>
const QxColor& Nearest(const QxColor (&colours)[N], int index) {
  return colours[std::clamp(index, 0, static_cast<int>(N) - 1)];
}

}  // namespace

std::string QxColor::ToString() const { return Format("{},{},{},{}", r, g, b, a); }

std::optional<QxColor> QxColor::FromText(std::string_view text) {
  const std::vector<std::string_view> parts = Split(text, ",，");
  // A wrong count gives a colour of all zeros, not an empty optional; callers must tell the two
  // apart.
  if (parts.size() != 4) return QxColor();
  const auto red = ParseInt(parts[0]), green = ParseInt(parts[1]), blue = ParseInt(parts[2]);
  if (!red || !green || !blue) return {};
  // "10,20,30,40" becomes 10, 20, 30 with alpha 255; the fourth piece isn't even parsed.
  return QxColor{static_cast<int>(*red), static_cast<int>(*green), static_cast<int>(*blue), 255};
}

QxColor TeamColours::GetColor(int group, int idx) {
  if (group < 0 || group >= Schemes) {
    LogError("越界：{}", group);
    group = Schemes - 1;
  }
  return Nearest(PlanColors[group], idx);
}

// Seats count from 1: seat 1 is index 0, and seat 9 is cut to index 5.
QxColor TeamColours::GetDLDQxColor(int loc) { return Nearest(DLDPlanColors, loc - 1); }

QxColor TeamColours::GetDTSQxColor(int idx) { return Nearest(DTSPlanColors, idx); }
