/*
 * Holds the current mesh and answers where one can stand and how to get from place to place. A
 * mask's first use makes a Ways: a flag bit on the polygons it allows, a filter for that bit and a
 * table of connected parts. Reachable reads the table, while Near and FindPath search with the
 * filter. Questions may thus write to the mesh, and paths go through static buffers, so calls must
 * not overlap between threads.
 */
#include "engine/nav/nav.h"

#include <recastnavigation/DetourCommon.h>

#include "engine/nav/data.h"
#include "engine/scene/engine.h"

namespace {

std::shared_ptr<NavMesh> current;

// From then on Current gives null, and the questions below answer with nothing or "no".
const InPhase stop(Phase::Stop, [] { current = nullptr; });

}  // namespace

// What a mask allows

const NavMesh::Data::Ways& NavMesh::Data::WaysFor(AreaMask mask) {
  for (size_t i = 0; i < std::min(used, ways.size()); ++i)
    if (ways[i].mask == mask) return ways[i];
  // Fights use a handful of masks; should there be more than places, the oldest makes room.
  const size_t place = used++ % ways.size();
  // Replaces filter and tables as a whole, so a reference from an earlier WaysFor may now describe
  // another mask. With 16 masks in use, the 17th gets place 16 % 16 = 0.
  Ways& made = ways[place] = Ways{};
  made.mask = mask;
  const auto flag = static_cast<uint16_t>(1 << place);
  made.filter.setIncludeFlags(flag);
  FindParts(made, flag);
  return made;
}

void NavMesh::Data::FindParts(Ways& made, uint16_t flag) {
  const dtMeshTile& tile = Tile();
  const auto count = static_cast<uint32_t>(tile.header->polyCount);
  const dtPolyRef base = mesh.getPolyRefBase(&tile);
  // A mask of 5, binary 101, allows areas 0 and 2.
  const auto allowed = [&](uint32_t polygon) { return (made.mask >> tile.polys[polygon].getArea() & 1) != 0; };
  for (uint32_t i = 0; i < count; ++i) {
    // The bit may be left from the mask that had this place before, so it is cleared where it
    // isn't set anew. The other masks' bits stay.
    const auto others = static_cast<uint16_t>(tile.polys[i].flags & ~flag);
    mesh.setPolyFlags(base | i, static_cast<uint16_t>(allowed(i) ? others | flag : others));
  }
  const auto neighbours = [&](uint32_t polygon, auto&& visit) {
    for (uint32_t i = tile.polys[polygon].firstLink; i != DT_NULL_LINK; i = tile.links[i].next)
      if (const uint32_t other = mesh.decodePolyIdPoly(tile.links[i].ref); allowed(other)) visit(other);
  };
  // Tells a two-way connection from a one-way link, which has no way back.
  const auto leads = [&](uint32_t from, uint32_t to) {
    bool found = false;
    neighbours(from, [&](uint32_t other) { found |= other == to; });
    return found;
  };

  constexpr uint32_t None = ~0u;
  made.part.assign(count, None);
  uint32_t parts = 0;
  std::vector<uint32_t> open;
  std::vector<std::pair<uint32_t, uint32_t>> oneWay;
  for (uint32_t start = 0; start < count; ++start) {
    if (made.part[start] != None || !allowed(start)) continue;
    const uint32_t part = parts++;
    open = {start};
    made.part[start] = part;
    // Fills one part through two-way connections. One-way steps are kept as pairs of polygons,
    // since the part at their far end may not be numbered yet.
    while (!open.empty()) {
      const uint32_t polygon = open.back();
      open.pop_back();
      neighbours(polygon, [&](uint32_t other) {
        if (made.part[other] == part) return;
        if (!leads(other, polygon)) {
          oneWay.emplace_back(polygon, other);
        } else if (made.part[other] == None) {
          made.part[other] = part;
          open.push_back(other);
        }
      });
    }
  }
  // Over several such links in a row as well.
  std::unordered_map<uint32_t, std::vector<uint32_t>> next;
  for (const auto& [from, to] : oneWay) next[made.part[from]].push_back(made.part[to]);
  // Follows the one-way steps from each part: with 0 to 1 and 1 to 2, part 0 gets both 1 and 2. A
  // part is followed on its first insertion alone, which also ends circles.
  for (const auto& [from, unused] : next) {
    open = {from};
    while (!open.empty()) {
      const auto found = next.find(open.back());
      open.pop_back();
      if (found == next.end()) continue;
      for (const uint32_t to : found->second)
        if (made.onwards.insert(static_cast<uint64_t>(from) << 32 | to).second) open.push_back(to);
    }
  }
}

// Questions

NavMesh::Data* NavMesh::Data::Current() { return current ? current->data.get() : nullptr; }

NavMesh::Data::Place NavMesh::Data::Near(Vec3 point, Vec3 reach, AreaMask mask) {
  Place place;
  // The reach goes to either side of the point. With Standing's 0.75 upwards and downwards, a
  // floor 0.7 below is found and one 0.8 below isn't.
  query.findNearestPoly(&point.x, &reach.x, &WaysFor(mask).filter, &place.polygon, &place.point.x);
  // It looks at the boxes of polygons, which are larger than they are.
  if (place && glm::any(glm::greaterThan(glm::abs(place.point - point), reach + 1e-3f))) return {};
  return place;
}

std::vector<Vec3> NavMesh::Data::FindPath(const Place& from, const Place& to, AreaMask mask, bool& complete) {
  constexpr int Most = 2048;
  static std::array<dtPolyRef, Most> polygons;
  static std::array<Vec3, Most> corners;
  int count = 0;
  query.findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &WaysFor(mask).filter, polygons.data(), &count,
                 Most);
  // A search that can't arrive ends at the polygon it found nearest to the goal. A way of more
  // than 2048 polygons is cut off and counts as incomplete, too.
  complete = count > 0 && polygons[static_cast<size_t>(count) - 1] == to.polygon;
  if (count == 0) return {};
  Vec3 end = to.point;
  if (!complete) query.closestPointOnPoly(polygons[static_cast<size_t>(count) - 1], &to.point.x, &end.x, nullptr);
  // Here count goes in as the number of polygons and comes out as the number of corners.
  query.findStraightPath(&from.point.x, &end.x, polygons.data(), count, &corners[0].x, nullptr, nullptr, &count, Most);
  return {corners.begin(), corners.begin() + count};
}

std::optional<NavLink> NavMesh::Data::LinkBetween(Vec3 from, Vec3 to) const {
  const dtMeshTile& tile = Tile();
  for (int i = 0; i < tile.header->offMeshConCount; ++i) {
    const dtOffMeshConnection& link = tile.offMeshCons[i];
    const dtPoly& polygon = tile.polys[link.poly];
    const auto end = [&](int which) {
      // Read from the polygon, not from the connection's own positions: Detour moves these
      // vertices onto the floor when it joins a link, and path corners are taken from them.
      const float* point = &tile.verts[polygon.verts[which] * 3];
      return Vec3(point[0], point[1], point[2]);
    };
    const bool bothWays = link.flags & DT_OFFMESH_CON_BIDIR;
    if ((::Near(end(0), from, 0.01f) && ::Near(end(1), to, 0.01f)) ||
        (bothWays && ::Near(end(1), from, 0.01f) && ::Near(end(0), to, 0.01f)))
      return NavLink{from, to, bothWays, polygon.getArea()};
  }
  return {};
}

bool NavMesh::Data::Joins(size_t link) const {
  const dtMeshTile& tile = Tile();
  for (int i = 0; i < tile.header->offMeshConCount; ++i) {
    if (tile.offMeshCons[i].userId != link) continue;
    const uint32_t first = tile.polys[tile.offMeshCons[i].poly].firstLink;
    // The link's polygon has one entry for each end that was joined, so two mean both.
    return first != DT_NULL_LINK && tile.links[first].next != DT_NULL_LINK;
  }
  return false;
}

void Nav::SetMesh(std::shared_ptr<NavMesh> mesh) { current = std::move(mesh); }

bool Nav::Reachable(Vec3 from, Vec3 to, AreaMask mask) {
  NavMesh::Data* data = NavMesh::Data::Current();
  if (!data) return false;
  const auto start = data->Standing(from, mask), end = data->Standing(to, mask);
  if (!start || !end) return false;
  const auto& ways = data->WaysFor(mask);
  // Both polygons passed the mask's filter, so neither has the number None.
  const uint32_t here = ways.part[data->mesh.decodePolyIdPoly(start.polygon)],
                 there = ways.part[data->mesh.decodePolyIdPoly(end.polygon)];
  return here == there || ways.onwards.contains(static_cast<uint64_t>(here) << 32 | there);
}

std::optional<Vec3> Nav::Sample(Vec3 point, float distance, AreaMask mask) {
  NavMesh::Data* data = NavMesh::Data::Current();
  if (!data) return {};
  const auto place = data->Near(point, Vec3(distance), mask);
  // Near searches a box, whose corners are further away than its sides: for a distance of 1, a
  // point 0.8 off in both x and z is about 1.13 away and refused.
  if (!place || glm::distance(place.point, point) > distance) return {};
  return place.point;
}

std::vector<Vec3> Nav::Path(Vec3 from, Vec3 to, AreaMask mask) {
  // Spares the search where there is no way, and makes sure that there is a mesh and that both
  // ends stand on it.
  if (!Reachable(from, to, mask)) return {};
  NavMesh::Data& data = *NavMesh::Data::Current();
  bool complete = false;
  std::vector<Vec3> path = data.FindPath(data.Standing(from, mask), data.Standing(to, mask), mask, complete);
  // Even a reachable goal can be missed when the search runs into its limits; half a way isn't
  // handed out.
  if (!complete) path.clear();
  return path;
}

float Nav::Length(const std::vector<Vec3>& path) {
  float length = 0;
  for (size_t i = 1; i < path.size(); ++i) length += glm::distance(path[i - 1], path[i]);
  return length;
}
