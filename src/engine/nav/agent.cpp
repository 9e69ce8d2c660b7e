/*
 * Moves objects along a list of corners over the current mesh. SetDestination and SetPath fill the
 * list, and OnFrame then chooses between halting, walking to the next corner and jumping over a
 * link. The agent keeps a position and polygon of its own and writes the object from them; where
 * the two have drifted apart, somebody else moved the object and Bind starts anew from there.
 * Enabled agents share one list, through which they keep their distance.
 */
#include "engine/base/clock.h"
#include "engine/nav/data.h"
#include "engine/physics/colliders.h"

static const RegisterComponent<NavAgent> registered;

namespace {

constexpr float Room = 1;  // that two agents leave between them

std::vector<NavAgent*> agents;

// The mesh follows slopes and their feet only roughly. A hair above the floor, as others who walk there.
Vec3 OnFloor(Vec3 place) {
  const Hit floor = Physics::Ray(place + Up * 0.3f, -Up, 0.8f);
  return dynamic_cast<MeshCollider*>(floor.collider) ? floor.point + Up * 0.03f : place;
}

}  // namespace

void NavAgent::OnEnabled() {
  agents.push_back(this);
  Bind();
}

void NavAgent::OnDisabled() {
  std::erase(agents, this);
  ClearPath();
  onLink = false;
  polygon = 0;
  velocity = Vec3(0);
}

void NavAgent::Bind() {
  position = Position();
  onLink = false;
  NavMesh::Data* data = NavMesh::Data::Current();
  polygon = data ? data->Standing(position, mask).polygon : 0;
}

bool NavAgent::OnMesh() const {
  const NavMesh::Data* data = NavMesh::Data::Current();
  return polygon && !onLink && data && data->mesh.isValidPolyRef(polygon);
}

bool NavAgent::Warp(Vec3 point) {
  const std::optional<Vec3> place = Nav::Sample(point, 1, mask);
  if (!place) return false;
  Object().SetPosition(*place);
  if (ActiveAndEnabled()) Bind();
  return true;
}

bool NavAgent::SetDestination(Vec3 point) {
  NavMesh::Data* data = NavMesh::Data::Current();
  if (!ActiveAndEnabled() || !data) return false;
  // During a link the way is planned from its landing end, since the agent goes on from there. If
  // either place is off the mesh, the old path stays.
  const auto from = data->Standing(onLink ? link.to : Position(), mask), to = data->Near(point, Vec3(3), mask);
  bool complete = false;
  if (from && to) {
    path = data->FindPath(from, to, mask, complete);
    corner = 1;
  }
  return complete;
}

bool NavAgent::SetPath(std::vector<Vec3> path) {
  if (!ActiveAndEnabled() || path.empty()) return false;
  this->path = std::move(path);
  // A first corner about where the agent stands is skipped, unless it is the sole one.
  corner = this->path.size() > 1 && Near(this->path[0], Position(), 1) ? 1 : 0;
  return true;
}

void NavAgent::ClearPath() {
  path.clear();
  corner = 0;
  SetStopped(false);
}

void NavAgent::SetStopped(bool stopped) {
  this->stopped = stopped;
  if (stopped) velocity = Vec3(0);
}

Vec3 NavAgent::Destination() const { return path.empty() ? Position() : path.back(); }

float NavAgent::RemainingDistance() const {
  float distance = 0;
  Vec3 from = Position();
  for (size_t i = corner; i < path.size(); ++i) distance += glm::distance(std::exchange(from, path[i]), path[i]);
  return distance;
}

void NavAgent::OnFrame() {
  if (!onLink && (!Near(Position(), position) || !OnMesh())) Bind();
  // Taken after Bind, so that a move by somebody else doesn't count as velocity.
  const Vec3 before = position;
  if (stopped || (onLink && !crossesLinks)) {
    pace = 0;
  } else if (onLink) {
    Cross();
  } else if (corner < path.size() && OnMesh()) {
    // With the default values and 0.02 seconds a frame, pace goes 1, 2, 3, 3.5.
    pace = MoveTowards(pace, speed, acceleration * Time::Delta());
    Walk(pace * Time::Delta());
  } else {
    pace = 0;
  }
  velocity = Time::Delta() > 0 ? (position - before) / Time::Delta() : Vec3(0);
  if (velocity == Vec3(0)) return;
  Object().SetPosition(position);
  if (const Vec3 ahead = Normalise(Vec3(velocity.x, 0, velocity.z)); turningSpeed > 0 && ahead != Vec3(0))
    Object().SetRotation(RotateTowards(Object().Rotation(), LookRotation(ahead), turningSpeed * Time::Delta()));
}

// One frame's way may pass several corners: of 0.5, a corner 0.2 ahead leaves 0.3 for the next.
// Distances are level, as Step finds the height.
void NavAgent::Walk(float way) {
  while (way > 0 && corner < path.size()) {
    const Vec3 ahead(path[corner].x - position.x, 0, path[corner].z - position.z);
    const float distance = glm::length(ahead);
    if (distance > way) {
      Step(position + ahead * (way / distance));
      return;
    }
    Step(position + ahead);
    way -= distance;
    if (++corner == path.size()) {
      ClearPath();
    } else if (const auto found = NavMesh::Data::Current()->LinkBetween(path[corner - 1], path[corner])) {
      // The rest of this frame's way is dropped; the link is begun in a later frame.
      link = *found;
      onLink = true;
      linkTime = 0;
      return;
    }
  }
}

// Along the surface, so that it neither leaves the mesh nor sinks into the floor.
void NavAgent::Step(Vec3 to) {
  NavMesh::Data& data = *NavMesh::Data::Current();
  if (avoidsOthers)
    for (const NavAgent* other : agents) {
      // At a distance of 0.5 and 0.02 seconds a frame, the factor below is 0.5 / 0.5 * 0.1, which
      // moves it 0.05 away and 0.05 aside.
      const Vec3 apart(position.x - other->position.x, 0, position.z - other->position.z);
      const float distance = glm::length(apart);
      if (other == this || !other->avoidsOthers || distance > Room || distance == 0) continue;
      // Aside as well, each to its left: two that meet pass each other.
      to += (apart + glm::cross(apart, Up)) * ((Room - distance) / distance * std::min(1.0f, 5 * Time::Delta()));
    }
  std::array<dtPolyRef, 16> visited;
  int count = 0;
  Vec3 reached = position;
  // The library slides along the mesh's edges but leaves the height to be looked up, in the last
  // polygon it came to.
  data.query.moveAlongSurface(polygon, &position.x, &to.x, &data.WaysFor(mask).filter, &reached.x, visited.data(),
                              &count, static_cast<int>(visited.size()));
  if (count > 0) polygon = visited[static_cast<size_t>(count) - 1];
  data.query.getPolyHeight(polygon, &reached.x, &reached.y);
  position = OnFloor(reached);
}

// A jump, a little higher than the straight way.
void NavAgent::Cross() {
  const float rise = link.to.y - link.from.y, time = std::sqrt((std::abs(rise) + 0.5f) * 0.2f);
  // Read before time is added, so the first frame is still at link.from. A level jump takes
  // sqrt(0.5 * 0.2), about 0.32 seconds, and is 0.5 above the straight line halfway.
  const float done = std::min(1.0f, linkTime / time);
  linkTime += Time::Delta();
  position = Lerp(link.from, link.to, done) + Up * (2 * done * (1 - done));
  if (done < 1) return;
  // Has to come before CompleteLink, whose Bind reads the object's place.
  Object().SetPosition(position);
  CompleteLink();
}

void NavAgent::CompleteLink() {
  if (!onLink) return;
  if (corner < path.size() && Near(path[corner], link.to, 0.1f) && ++corner == path.size()) ClearPath();
  Bind();
}
