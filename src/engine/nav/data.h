// What a walking mesh is made of. Only the module's own files include this.
#pragma once

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include "engine/nav/nav.h"

struct NavMesh::Data {
  // What an area mask allows. The library's polygons have 16 flags; each stands for one mask in use, not for an area.
  struct Ways {
    AreaMask mask = 0;
    dtQueryFilter filter;
    std::vector<uint32_t> part;            // by polygon: equal numbers reach each other
    std::unordered_set<uint64_t> onwards;  // from one part to another by links that lead one way only
  };

  struct Place {
    dtPolyRef polygon = 0;
    Vec3 point{0};
    explicit operator bool() const { return polygon != 0; }
  };

  bool Take(const std::vector<uint8_t>& bytes);
  const dtMeshTile& Tile() const { return *std::as_const(mesh).getTile(0); }
  const Ways& WaysFor(AreaMask mask);
  Place Near(Vec3 point, Vec3 reach, AreaMask mask);
  // From a point that counts as on the mesh.
  Place Standing(Vec3 point, AreaMask mask) { return Near(point, {0.5f, 0.75f, 0.5f}, mask); }
  // `complete` tells whether it gets there.
  std::vector<Vec3> FindPath(const Place& from, const Place& to, AreaMask mask, bool& complete);
  // The link that joins two corners of a path, if there is one.
  std::optional<NavLink> LinkBetween(Vec3 from, Vec3 to) const;
  bool Joins(size_t link) const;  // both its ends reach the floor

  static Data* Current();

  dtNavMesh mesh;
  dtNavMeshQuery query;

 private:
  void FindParts(Ways& ways, uint16_t flag);

  std::array<Ways, 16> ways;
  size_t used = 0;
};
