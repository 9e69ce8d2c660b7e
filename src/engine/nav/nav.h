// Walking ways over a scene's floor.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.h"

struct Mesh;

using AreaMask = uint32_t;  // areas 0..31
inline constexpr AreaMask AllAreas = ~0u;

// A way between two places that the floor doesn't join, such as a jump.
struct NavLink {
  Vec3 from{0}, to{0};
  bool bothWays = true;
  int area = 0;
  FIELDS(from, to, bothWays, area)
};

struct NavSettings {
  float agentRadius = 0.5f, agentHeight = 2, climb = 0.4f, slope = 45, cell = 0.2f;
  FIELDS(agentRadius, agentHeight, climb, slope, cell)
};

// One scene's mesh. Baked when the bundle is built and kept in it as bytes.
class NavMesh {
 public:
  // `areas` holds one area per triangle, or nothing for area 0 everywhere.
  static std::vector<uint8_t> Bake(const std::vector<Vec3>& positions, const std::vector<uint32_t>& indices,
                                   const std::vector<uint8_t>& areas, const std::vector<NavLink>& links,
                                   const NavSettings& settings = {});
  static std::shared_ptr<NavMesh> Load(const std::vector<uint8_t>& bytes);  // null when they are no mesh
  ~NavMesh();

 private:
  friend class Nav;
  friend class NavAgent;
  struct Data;
  std::unique_ptr<Data> data;
};

class Nav {
 public:
  static void SetMesh(std::shared_ptr<NavMesh> mesh);
  // In constant time, from a table of connected parts.
  static bool Reachable(Vec3 from, Vec3 to, AreaMask mask = AllAreas);
  // The nearest point of the mesh within `distance`, or nothing.
  static std::optional<Vec3> Sample(Vec3 point, float distance, AreaMask mask = AllAreas);
  // Corners from start to end; empty when there is no complete way.
  static std::vector<Vec3> Path(Vec3 from, Vec3 to, AreaMask mask = AllAreas);
  static float Length(const std::vector<Vec3>& path);
};

// Walks its object over the mesh. Without a path its destination is its own position.
class NavAgent : public Component {
 public:
  float speed = 3.5f;
  float turningSpeed = 720;  // degrees a second
  float stoppingDistance = 0;
  AreaMask mask = AllAreas;
  bool crossesLinks = true;  // false: halts at a link and lets the owner move the body
  bool movesObject = true;   // false: only NextPosition and Velocity are used

  bool SetDestination(Vec3 point);
  bool SetPath(std::vector<Vec3> path);
  void ClearPath();  // ends "stopped" as well
  bool HasPath() const { return !path.empty(); }
  const std::vector<Vec3>& CurrentPath() const { return path; }
  Vec3 Destination() const;
  float RemainingDistance() const;
  void SetStopped(bool stopped) { this->stopped = stopped; }
  bool Stopped() const { return stopped; }
  bool OnLink() const { return onLink; }
  void CompleteLink();  // goes on from the link's far end
  bool OnMesh() const;
  bool Warp(Vec3 point);  // also binds it to the mesh at that place
  Vec3 Velocity() const { return velocity; }
  Vec3 NextPosition() const { return position; }

  void OnEnabled() override;
  void OnFrame() override;
  FIELDS(speed, turningSpeed, stoppingDistance, mask, crossesLinks, movesObject)

 private:
  std::vector<Vec3> path;
  size_t corner = 0;
  bool stopped = false, onLink = false;
  Vec3 position{0}, velocity{0};
};
