/*
 * Keeps one area per map in a table private to this file, which Parse fills from text, Of
 * searches, and Holds tests places against. Parse replaces the whole table, so a pointer obtained
 * from Of must not be kept across another Parse.
 */
#include "data/SceneInfo.h"

#include "data/Cell.h"
#include "data/TableUtil.h"

static std::map<int, SceneInfo> areas;

bool SceneInfo::Holds(Vec3 place) const {
  const Vec3 way = place - CenterPos;
  if (grabLandType == GrabLandType::圆形) return glm::length(Vec2(way.x, way.z)) <= static_cast<float>(Size);
  // Width and depth are full extents around the centre: a width of 10 reaches from -5 to 5 along
  // x, edges included. Height is ignored.
  return std::abs(way.x) * 2 <= static_cast<float>(Width) && std::abs(way.z) * 2 <= static_cast<float>(Heigh);
}

const SceneInfo* SceneInfo::Of(int map) {
  const auto found = areas.find(map);
  return found == areas.end() ? nullptr : &found->second;
}

void SceneInfo::Parse(std::string_view text) {
  // Lines are gathered in a local map first, so a fault thrown halfway leaves the present areas
  // untouched.
  std::map<int, SceneInfo> read;
  TableUtil::EachLine(text, [&](int, std::string_view line) {
    const Cells cells = Cell("area", line).Split("|");
    SceneInfo area;
    area.MapID = cells[0].Int();
    area.grabLandType = cells[1].Int() == 0 ? GrabLandType::圆形 : GrabLandType::方形;
    area.Size = cells[2].Int();
    const std::string_view centre = cells[3].Text();
    if (centre.size() < 2) throw CellFault("CenterPos", "needs a place in parentheses");
    // Cuts off the first and last character, whatever they are: "(1,2,3)" becomes "1,2,3".
    const Cells place = Cell("CenterPos", centre.substr(1, centre.size() - 2)).Split(",");
    area.CenterPos = {place[0].Float(), place[1].Float(), place[2].Float()};
    area.Width = cells[4].Int();
    area.Heigh = cells[5].Int();
    if (cells.size() > 6 && !cells[6].Empty())
      for (const Cell& point : cells[6].Split(",")) {
        const Cells parts = point.Split(";");
        area._listPos.emplace_back(parts[0].Float(), parts[1].Float());
      }
    // try_emplace ignores a map id that is already there, which lets the first line win.
    read.try_emplace(area.MapID, area);
  });
  areas = std::move(read);
}
