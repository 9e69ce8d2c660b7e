/*
 * Turns the text columns of battle royale rows into typed lists: ";" parts the entries and "," the
 * values of one entry. Times are seconds after the fight's start and become milliseconds on the
 * server's clock. The map item's Init empties its list first, while the other two append, so they
 * are meant to run once on a row.
 */
#include "data/DtsRows.h"

namespace {

Vec3 PointOnGround(const Cell& text) {
  const Cells parts = text.Split(",");
  return {parts[0].Float(), 0, parts[1].Float()};
}

// Two lists that belong together: the seconds, and where.
void ReadEvents(const Cell& times, const Cell& points, int64_t start, std::vector<int64_t>& when,
                std::vector<Vec3>& where) {
  // One empty column means no events. The seconds set the count, so each needs a place at the same
  // index.
  if (times.Empty() || points.Empty()) return;
  const Cells seconds = times.Split(";"), places = points.Split(";");
  for (size_t i = 0; i < seconds.size(); ++i) {
    // With a start of 5000, "60" gives 65000.
    when.push_back(start + 1000 * seconds[i].Long());
    where.push_back(PointOnGround(places[i]));
  }
}

}  // namespace

void DTSMapItemData::Init() {
  ItemIdList.clear();
  // Entries with fewer than three parts are passed over.
  for (const Cell& entry : Cell("Info", Info).Split(";"))
    if (const Cells parts = entry.Split(","); parts.size() >= 3)
      ItemIdList.push_back({parts[0].Int(), parts[1].Int(), parts[2].Int()});
  const Cells place = Cell("Point", Point).Split(",");
  MapPosition = {place[0].Float(), place[1].Float(), place[2].Float()};
}

void DtsNarrowTimeData::Init(int64_t start) {
  const Cells centres = Cell("CenterPoint", CenterPoint).Split(";"),
              radii = Cell("CircleRadius", CircleRadius).Split(";"), times = Cell("StartTime", StartTime).Split(";");
  // The end of the previous shrinking. With a start of 0, "60,90;150,180" gives waiting 0 to
  // 60000, shrinking to 90000, waiting to 150000, shrinking to 180000.
  int64_t since = start;
  for (size_t i = 0; i < centres.size(); ++i) {
    const Vec3 centre = PointOnGround(centres[i]);
    const int radius = radii[i].Int();
    const Cells span = times[i].Split(",");
    const int64_t begins = start + 1000 * span[0].Long(), ends = start + 1000 * span[1].Long();
    DtsNarrowList.push_back({1, since, begins, centre, radius});
    DtsNarrowList.push_back({2, begins, ends, centre, radius});
    since = ends;
  }
  ReadEvents({"BombingTime", BombingTime}, {"BombingPoint", BombingPoint}, start, DtsBombTimeList, DtsBombPosList);
  ReadEvents({"AirdropTime", AirdropTime}, {"Airdrop", Airdrop}, start, AirdropTimeList, AirdropPosList);
}

void DTSBombardment::Init() {
  for (const Cell& time : Cell("BomTimes", BomTimes).Split(";")) BomTimesList.push_back(time.Float());
  for (const Cell& point : Cell("BombingPoint", BombingPoint).Split(";")) {
    const Vec3 place = PointOnGround(point);
    // The second coordinate is z, since PointOnGround leaves y at 0.
    BombingPointList.emplace_back(place.x, place.z);
  }
}
