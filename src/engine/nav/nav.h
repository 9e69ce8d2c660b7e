// Walking ways over a scene's floor.
#pragma once

#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/component.h"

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
  int mostCells = std::numeric_limits<int>::max();  // a floor that would take more of them has larger ones
  FIELDS(agentRadius, agentHeight, climb, slope, cell, mostCells)
};

// One scene's mesh. Baked when the bundle is built and kept in it as bytes.
class NavMesh {
 public:
  // `areas` holds one area per triangle, or nothing for area 0 everywhere. Empty when there is nothing to walk on. The
  // ends of links may lie a little beside the floor.
  static std::vector<uint8_t> Bake(const std::vector<Vec3>& positions, const std::vector<uint32_t>& indices,
                                   const std::vector<uint8_t>& areas = {}, const std::vector<NavLink>& links = {},
                                   const NavSettings& settings = {});
  // Of what stands on and below the scene's NavGround objects; their NavJump objects become links.
  static std::vector<uint8_t> Bake(const SceneObject& scene, const NavSettings& settings = {});
  static std::shared_ptr<NavMesh> Load(const std::vector<uint8_t>& bytes);  // null when they are no mesh
  ~NavMesh();

 private:
  friend class Nav;
  friend class NavAgent;
  struct Data;
  explicit NavMesh(std::unique_ptr<Data> data);
  std::unique_ptr<Data> data;
};

// Places count as on the mesh when it is right beside or below them, not a storey or a crate lower.
class Nav {
 public:
  static void SetMesh(std::shared_ptr<NavMesh> mesh);
  // Whether there is a complete way. In constant time, from a table of connected parts.
  static bool Reachable(Vec3 from, Vec3 to, AreaMask mask = AllAreas);
  // The nearest point of the mesh within `distance`, or nothing.
  static std::optional<Vec3> Sample(Vec3 point, float distance, AreaMask mask = AllAreas);
  // Corners from start to end; empty when there is no complete way.
  static std::vector<Vec3> Path(Vec3 from, Vec3 to, AreaMask mask = AllAreas);
  static float Length(const std::vector<Vec3>& path);
};

// Solid things on and below its object are floor where they are flat enough, and in the way where they aren't. One
// further down may give its part another area.
class NavGround : public Component {
 public:
  int area = 0;
  FIELDS(area)
};

// A link from its object's place to `to`, as seen from its object.
class NavJump : public Component {
 public:
  Vec3 to{0};
  bool bothWays = true;
  int area = 0;
  FIELDS(to, bothWays, area)
};

// Walks its object over the mesh. Without a path its destination is its own position. Switching it on binds it to the
// mesh at the object's place; so does putting the object elsewhere. Switched off, it has no path and answers "no".
class NavAgent : public Component {
 public:
  float speed = 3.5f;
  float acceleration = 50;
  float turningSpeed = 720;  // degrees a second; 0: somebody else turns it
  AreaMask mask = AllAreas;
  bool crossesLinks = true;   // false: halts at a link and lets the owner move the body
  bool avoidsOthers = false;  // gives way to other agents that do so too

  // As near as it gets; false when there is no complete way.
  bool SetDestination(Vec3 point);
  bool SetPath(std::vector<Vec3> path);
  void ClearPath();  // ends "stopped" as well, and no link
  bool HasPath() const { return !path.empty(); }
  const std::vector<Vec3>& CurrentPath() const { return path; }
  Vec3 Destination() const;
  float RemainingDistance() const;
  void SetStopped(bool stopped);
  bool Stopped() const { return stopped; }
  bool OnMesh() const;
  bool Warp(Vec3 point);  // puts the object on the mesh near that place; false when there is none
  Vec3 Velocity() const { return velocity; }

  // At a link it waits for a frame, so that others may notice.
  bool OnLink() const { return onLink; }
  const NavLink& Link() const { return link; }  // in walking direction
  void CompleteLink();                          // goes on from where the owner put the object

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  FIELDS(speed, acceleration, turningSpeed, mask, crossesLinks, avoidsOthers)

 private:
  void Bind();
  void Walk(float way);
  void Cross();
  void Step(Vec3 to);

  std::vector<Vec3> path;
  size_t corner = 0;  // the next one
  bool stopped = false, onLink = false;
  NavLink link;
  float linkTime = 0, pace = 0;
  uint32_t polygon = 0;  // that it stands on; 0: none
  Vec3 position{0}, velocity{0};
};
