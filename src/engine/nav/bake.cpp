/*
 * Turns a floor's triangles into the bytes of a walking mesh and reads such bytes back. Baking
 * from a scene gathers triangles, areas and links and hands them to the other Bake, which takes
 * them through Recast's grid, outlines and polygons into Detour's format and adds a checksum. Load
 * passes bytes to Take, which compares checksum and size before Detour sees them. Bake loads its
 * own result as well, to find links that hang loose.
 */
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <numeric>

#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/nav/data.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"

namespace {

// The library's objects, freed at the end of their block.
template <auto Allocate, auto Free>
auto Hold() {
  using Object = std::remove_pointer_t<decltype(Allocate())>;
  struct Deleter {
    void operator()(Object* object) const { Free(object); }
  };
  return std::unique_ptr<Object, Deleter>(Allocate());
}

// Rises when the same floor is to give another mesh: the ones that were baked before are then no meshes any more.
constexpr uint32_t Version = 2;

const RegisterComponent<NavGround> ground;
const RegisterComponent<NavJump> jump;
const AssetParser<NavMesh> parser([](const Bytes& bytes, const std::string&, Bundle&) -> std::shared_ptr<void> {
  return NavMesh::Load(bytes);
});

uint32_t Checksum(const uint8_t* bytes, size_t count) {
  // Version goes into the starting value, so bytes that were baked under another one fail the
  // comparison in Take.
  uint32_t sum = 2166136261u ^ Version;
  for (size_t i = 0; i < count; ++i) sum = (sum ^ bytes[i]) * 16777619u;
  return sum;
}

// Square metres as seen from above, of all that lies over each other: what baking has to look at.
float Spread(const std::vector<Vec3>& positions, const std::vector<uint32_t>& indices) {
  float area = 0;
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    const Vec3 first = positions[indices[i]], one = positions[indices[i + 1]] - first,
               other = positions[indices[i + 2]] - first;
    // Half the cross product of two sides, seen from above: sides of 3 and 4 at a right angle give
    // 6. Walls that stand upright add nothing, and the winding doesn't matter.
    area += std::abs(one.x * other.z - one.z * other.x) / 2;
  }
  return area;
}

}  // namespace

std::vector<uint8_t> NavMesh::Bake(const std::vector<Vec3>& positions, const std::vector<uint32_t>& indices,
                                   const std::vector<uint8_t>& areas, const std::vector<NavLink>& links,
                                   const NavSettings& settings) {
  if (positions.empty() || indices.size() < 3) return {};
  // The library tells floors from ceilings by a formula that gives the same in our left-handed frame.
  const auto* corners = reinterpret_cast<const int*>(indices.data());
  const int pointCount = static_cast<int>(positions.size()), triangleCount = static_cast<int>(indices.size() / 3);
  // The cell size at which the area takes just mostCells: 40000 square metres and 250000 cells
  // give sqrt(0.16) = 0.4, which then replaces a finer setting of 0.2. Heights keep the finer
  // steps, as layer comes from the setting.
  const float coarse = std::sqrt(Spread(positions, indices) / static_cast<float>(settings.mostCells));
  const float cell = std::max(settings.cell, coarse), layer = settings.cell * 0.25f;
  // Height and radius are rounded up and the climb down, so that rounding doesn't let an agent
  // through where it wouldn't fit. By default a layer is 0.05, which makes 40 layers of height, 8
  // of climb and, from 0.5 / 0.2, 3 cells of radius.
  const int high = static_cast<int>(std::ceil(settings.agentHeight / layer)),
            climb = static_cast<int>(settings.climb / layer),
            wide = static_cast<int>(std::ceil(settings.agentRadius / cell));

  rcContext context(false);
  float min[3], max[3];
  int width = 0, depth = 0;
  rcCalcBounds(&positions[0].x, pointCount, min, max);
  rcCalcGridSize(min, max, cell, &width, &depth);
  // An edge right between two cells would take up the one after it, whichever side it is on. A little smaller, none
  // lies there, and equal halves of a map are equal floors.
  constexpr float Smaller = 0.9999f;
  // The grid was measured from the unshrunk positions, so the shrunk ones lie inside it. In a map
  // 100 wide the outer edge moves in by 0.005; heights stay as they are.
  const Vec3 middle((min[0] + max[0]) / 2, 0, (min[2] + max[2]) / 2);
  std::vector<Vec3> places = positions;
  for (Vec3& place : places) place = middle + (place - middle) * Vec3(Smaller, 1, Smaller);
  const float* points = &places[0].x;

  // The library's area 0 is no floor, so ours count from 1 until the end.
  std::vector<uint8_t> kinds(static_cast<size_t>(triangleCount), 0);
  // Triangles that are too steep keep 0. They still go into the grid below, where they stand in
  // the way.
  rcMarkWalkableTriangles(&context, settings.slope, points, pointCount, corners, triangleCount, kinds.data());
  for (size_t i = 0; i < kinds.size(); ++i)
    if (kinds[i]) kinds[i] = static_cast<uint8_t>(i < areas.size() ? areas[i] % 32 + 1 : 1);

  const auto columns = Hold<rcAllocHeightfield, rcFreeHeightField>();
  const auto open = Hold<rcAllocCompactHeightfield, rcFreeCompactHeightfield>();
  const auto outlines = Hold<rcAllocContourSet, rcFreeContourSet>();
  const auto polygons = Hold<rcAllocPolyMesh, rcFreePolyMesh>();
  const auto heights = Hold<rcAllocPolyMeshDetail, rcFreePolyMeshDetail>();
  if (!rcCreateHeightfield(&context, *columns, width, depth, min, max, cell, layer) ||
      !rcRasterizeTriangles(&context, points, pointCount, corners, kinds.data(), triangleCount, *columns, climb))
    return {};
  // The first filter makes low steps walkable, the other two take away ledges and places without
  // headroom. Run after them, it could give back what they took.
  rcFilterLowHangingWalkableObstacles(&context, climb, *columns);
  rcFilterLedgeSpans(&context, high, climb, *columns);
  rcFilterWalkableLowHeightSpans(&context, high, *columns);
  // Eroding by the agent's radius comes before the regions, so that the finished mesh is where its
  // centre may go. Separate regions under 64 cells are dropped, which is 2.56 square metres at a
  // cell of 0.2. Outline edges are split at about 12 metres, there 60 cells.
  if (!rcBuildCompactHeightfield(&context, high, climb, *columns, *open) ||
      !rcErodeWalkableArea(&context, wide, *open) || !rcBuildDistanceField(&context, *open) ||
      !rcBuildRegions(&context, *open, 0, 64, 400) ||
      !rcBuildContours(&context, *open, 1.3f, static_cast<int>(12 / cell), *outlines) ||
      !rcBuildPolyMesh(&context, *outlines, DT_VERTS_PER_POLYGON, *polygons) ||
      !rcBuildPolyMeshDetail(&context, *polygons, *open, cell * 6, layer, *heights) || polygons->npolys == 0)
    return {};
  for (int i = 0; i < polygons->npolys; ++i) {
    // Back to 0..31, the bits of an AreaMask. It can't wrap, since cells of area 0 gave no
    // polygons.
    --polygons->areas[i];
    polygons->flags[i] = 1;
  }

  // Erosion has moved the mesh's edge inwards, so an end placed at the floor's real edge has to
  // search further than the radius: 1.2 with the default values.
  std::vector<float> ends, reach(links.size(), settings.agentRadius * 2 + cell);
  std::vector<uint16_t> flags(links.size(), 1);
  std::vector<uint8_t> linkAreas, directions;
  std::vector<uint32_t> numbers(links.size());
  // Each link carries its index here as its user ID. Joins looks for that, because the library may
  // leave links out and so shift their places.
  std::iota(numbers.begin(), numbers.end(), 0);
  for (const NavLink& link : links) {
    for (const Vec3& end : {link.from, link.to}) ends.insert(ends.end(), {end.x, end.y, end.z});
    linkAreas.push_back(static_cast<uint8_t>(link.area));
    directions.push_back(link.bothWays ? DT_OFFMESH_CON_BIDIR : 0);
  }
  // Holds plain pointers into the vectors and Recast objects above, which have to live until
  // dtCreateNavMeshData is done.
  dtNavMeshCreateParams all{};
  all.verts = polygons->verts;
  all.vertCount = polygons->nverts;
  all.polys = polygons->polys;
  all.polyAreas = polygons->areas;
  all.polyFlags = polygons->flags;
  all.polyCount = polygons->npolys;
  all.nvp = polygons->nvp;
  all.detailMeshes = heights->meshes;
  all.detailVerts = heights->verts;
  all.detailVertsCount = heights->nverts;
  all.detailTris = heights->tris;
  all.detailTriCount = heights->ntris;
  all.offMeshConVerts = ends.data();
  all.offMeshConRad = reach.data();
  all.offMeshConFlags = flags.data();
  all.offMeshConAreas = linkAreas.data();
  all.offMeshConDir = directions.data();
  all.offMeshConUserID = numbers.data();
  all.offMeshConCount = static_cast<int>(links.size());
  all.walkableHeight = settings.agentHeight;
  all.walkableRadius = settings.agentRadius;
  all.walkableClimb = settings.climb;
  std::copy_n(polygons->bmin, 3, all.bmin);
  std::copy_n(polygons->bmax, 3, all.bmax);
  all.cs = cell;
  all.ch = layer;
  all.buildBvTree = true;
  uint8_t* made = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&all, &made, &size)) return {};
  std::vector<uint8_t> bytes(made, made + size);
  dtFree(made);
  const uint32_t sum = Checksum(bytes.data(), bytes.size());
  // Lowest byte first, as Take puts them together again.
  for (int i = 0; i < 4; ++i) bytes.push_back(static_cast<uint8_t>(sum >> (8 * i)));

  // Detour ties links to the floor when a mesh is set up, so this can't be told earlier. A loose
  // link is reported but doesn't stop the baking.
  const auto mesh = Load(bytes);
  for (size_t i = 0; i < links.size(); ++i)
    if (!mesh->data->Joins(i))
      LogWarning("the walking link from {} to {} doesn't reach the floor at both ends",
                 ToText(TypeOf<Vec3>(), &links[i].from), ToText(TypeOf<Vec3>(), &links[i].to));
  return bytes;
}

std::vector<uint8_t> NavMesh::Bake(const SceneObject& scene, const NavSettings& settings) {
  Mesh floor;
  std::vector<uint8_t> areas;
  for (const Ref<Collider>& part : scene.AllBelow<Collider>()) {
    const Ref<NavGround> ground = part->Object().GetAbove<NavGround>();
    const auto* own = dynamic_cast<MeshCollider*>(part.Get());
    const Ref<MeshVisual> shown = part->Get<MeshVisual>();
    // A collider's own mesh goes before the visible one, which stands in for colliders of other
    // shapes. With neither, the part is left out.
    const Mesh* mesh = own && own->mesh ? own->mesh.get() : shown ? shown->mesh.get() : nullptr;
    if (!ground || !mesh || part->trigger) continue;
    floor.Append(*mesh, part->Object().LocalToWorld());
    // Fills in just the triangles that were appended now: after 10 of area 0, a part with 4 of
    // area 2 sets entries 10 to 13.
    areas.resize(floor.indices.size() / 3, static_cast<uint8_t>(ground->area));
  }
  std::vector<NavLink> links;
  for (const Ref<NavJump>& jump : scene.AllBelow<NavJump>())
    links.push_back({jump->Position(), jump->Object().ToWorld(jump->to), jump->bothWays, jump->area});
  return Bake(floor.positions, floor.indices, areas, links, settings);
}

// Bytes of a mesh with these counts. The library believes them, and writes to all that they claim.
static uint64_t SizeOf(const dtMeshHeader& head) {
  const std::pair<int, size_t> parts[] = {{1, sizeof(head)},
                                          {head.vertCount, 3 * sizeof(float)},
                                          {head.polyCount, sizeof(dtPoly)},
                                          {head.maxLinkCount, sizeof(dtLink)},
                                          {head.detailMeshCount, sizeof(dtPolyDetail)},
                                          {head.detailVertCount, 3 * sizeof(float)},
                                          {head.detailTriCount, 4},
                                          {head.bvNodeCount, sizeof(dtBVNode)},
                                          {head.offMeshConCount, sizeof(dtOffMeshConnection)}};
  uint64_t size = 0;
  // Each part is rounded up to a multiple of 4, so 10 bytes would take 12. A negative count
  // becomes a huge one and won't match the real size.
  for (const auto& [count, each] : parts) size += (static_cast<uint32_t>(count) * each + 3) / 4 * 4;
  return size;
}

bool NavMesh::Data::Take(const std::vector<uint8_t>& bytes) {
  if (bytes.size() < sizeof(dtMeshHeader) + 4) return false;
  const size_t size = bytes.size() - 4;
  uint32_t sum = 0;
  for (size_t i = 0; i < 4; ++i) sum |= static_cast<uint32_t>(bytes[size + i]) << (8 * i);
  dtMeshHeader head;
  std::memcpy(&head, bytes.data(), sizeof(head));
  // Both have to hold before init, which follows the header's counts without knowing where the
  // bytes end.
  if (sum != Checksum(bytes.data(), size) || SizeOf(head) != size) return false;
  // The mesh keeps its own copy and writes to it.
  auto* copy = static_cast<uint8_t*>(dtAlloc(size, DT_ALLOC_PERM));
  std::copy_n(bytes.data(), size, copy);
  if (dtStatusFailed(mesh.init(copy, static_cast<int>(size), DT_TILE_FREE_DATA))) {
    // The mesh owns the copy once init has succeeded; until then it is freed here.
    dtFree(copy);
    return false;
  }
  // The query keeps a pointer to the mesh beside it, so a Data must stay where it was made. The
  // number limits the nodes of one search; beyond it a path comes out incomplete.
  return dtStatusSucceed(query.init(&mesh, 8192));
}

std::shared_ptr<NavMesh> NavMesh::Load(const std::vector<uint8_t>& bytes) {
  auto data = std::make_unique<Data>();
  if (!data->Take(bytes)) return nullptr;
  return std::shared_ptr<NavMesh>(new NavMesh(std::move(data)));
}

NavMesh::NavMesh(std::unique_ptr<Data> data) : data(std::move(data)) {}

// Defined here, where Data is a complete type that unique_ptr can delete.
NavMesh::~NavMesh() = default;
