/*
 * Works out, for round shapes, boxes and meshes, where rays hit, which pieces reach into a box,
 * and which solver shape stands for them. Follow comes first and again after each change of place:
 * it stores the object's position, rotation and scale, and the other methods calculate from what
 * it stored. MakeSolid bakes the scale into its result, so when Follow returns true the old solid
 * no longer fits. Box faces and mesh triangles pass through AddTriangle, which settles their
 * front. Shapes on the same unchanged mesh share one MeshTree, looked up by MeshTree::For.
 */
#include "engine/physics/shapes.h"

#include <BulletCollision/CollisionShapes/btShapeHull.h>

#include <numeric>

#include "engine/render/mesh.h"

bool Collider::Shape::Follow(const SceneObject& object) {
  position = object.ToWorld(centre);
  rotation = object.Rotation();
  // The scale starts at 0, so the first call with a real scale returns true.
  const Vec3 before = std::exchange(scale, object.Scale());
  return scale != before;
}

static void AddIfNear(Piece piece, Vec3 min, Vec3 max, std::vector<Piece>& pieces) {
  if (glm::any(glm::greaterThan(piece.min, max)) || glm::any(glm::lessThan(piece.max, min))) return;
  pieces.push_back(piece);
}

// `out` points out of the front; its length doesn't matter.
static void AddTriangle(Vec3 a, Vec3 b, Vec3 c, Vec3 out, Piece piece, Vec3 min, Vec3 max, std::vector<Piece>& pieces) {
  const Vec3 across = glm::cross(b - a, c - a);
  const float size = glm::length(across);
  if (size < 1e-10f) return;  // without an area there is no front
  piece.front = across / size;
  // Mirrored objects turn their triangles round, yet not their inside out.
  if (glm::dot(piece.front, out) < 0) piece.front = -piece.front, std::swap(b, c);
  piece.a = a, piece.b = b, piece.c = c;
  piece.min = glm::min(glm::min(a, b), c), piece.max = glm::max(glm::max(a, b), c);
  AddIfNear(piece, min, max, pieces);
}

// Round

RoundShape::RoundShape(const Collider& owner, float radius, float height, int axis, bool upright)
    : Shape(owner), radius(radius), height(height), axis(std::clamp(axis, 0, 2)), upright(upright) {}

bool RoundShape::Follow(const SceneObject& object) {
  const bool scaled = Shape::Follow(object);
  if (upright) {
    // The offset is scaled but not turned: with centre (0, 1, 0) and scale 2 the middle stays 2
    // above the object, even when that lies on its side.
    position = object.Position() + centre * scale;
    rotation = Quat(1, 0, 0, 0);
  }
  return scaled;
}

float RoundShape::Radius() const {
  const Vec3 size = glm::abs(scale);
  // The larger of the two scales across the axis counts: radius 0.5 upright at scale (2, 1, 3)
  // becomes 1.5.
  return radius * std::max(size[(axis + 1) % 3], size[(axis + 2) % 3]);
}

Vec3 RoundShape::HalfAxis() const {
  Vec3 half(0);
  // Height includes the round ends, so height 2 and radius 0.5 leave 0.5 from the middle to the
  // centre of each end ball. Lower than wide gives 0: a ball.
  half[axis] = std::max(0.0f, height * 0.5f * std::abs(scale[axis]) - Radius());
  return rotation * half;
}

std::unique_ptr<btCollisionShape> RoundShape::MakeSolid(bool) const {
  const float length = glm::length(HalfAxis()) * 2;
  if (length == 0) return std::make_unique<btSphereShape>(Radius());
  if (axis == 0) return std::make_unique<btCapsuleShapeX>(Radius(), length);
  if (axis == 2) return std::make_unique<btCapsuleShapeZ>(Radius(), length);
  return std::make_unique<btCapsuleShape>(Radius(), length);
}

bool RoundShape::Ray(Vec3 origin, Vec3 direction, RayHit& hit) const {
  // Where the ray meets the ball at one end, or the wall between the ends.
  const float wide = Radius();
  const Vec3 half = HalfAxis(), apart = origin - position;
  const float length = glm::length(half);
  const Vec3 along = length > 0 ? half / length : Vec3(0);
  const auto core = [&](Vec3 point) { return along * std::clamp(glm::dot(point, along), -length, length); };
  const Vec3 start = apart - core(apart);
  // An origin inside is no hit. The steps below rely on it: from outside, the nearest entry into
  // any part is the entry into the whole.
  if (glm::dot(start, start) <= wide * wide) return false;

  float nearest = hit.distance;
  // Solves a*t*t + 2*b*t + c = 0 for the smaller t, the entry. A ball of radius 1 that lies 5
  // ahead has a 1, b -5 and c 24: root 1, distance 4. With a of 0 the ray runs along the wall, and
  // only the end balls can answer.
  const auto solve = [&](float a, float b, float c, auto&& counts) {
    const float root = b * b - a * c;
    if (a <= 0 || root < 0) return;
    const float distance = (-b - std::sqrt(root)) / a;
    if (distance >= 0 && distance < nearest && counts(apart + direction * distance)) nearest = distance;
  };
  for (const Vec3& end : {half, -half}) {
    const Vec3 from = apart - end;
    solve(1, glm::dot(from, direction), glm::dot(from, from) - wide * wide, [](Vec3) { return true; });
    if (length == 0) break;
  }
  if (length > 0) {
    // Without the parts along the axis the wall is a circle. The solution still counts along the
    // full ray, so it compares with those of the balls; a meeting beyond the ends is left to them.
    const Vec3 from = apart - along * glm::dot(apart, along), way = direction - along * glm::dot(direction, along);
    solve(glm::dot(way, way), glm::dot(from, way), glm::dot(from, from) - wide * wide,
          [&](Vec3 point) { return std::abs(glm::dot(point, along)) <= length; });
  }
  if (nearest >= hit.distance) return false;
  const Vec3 point = apart + direction * nearest;
  hit = {nearest, Normalise(point - core(point))};
  return true;
}

void RoundShape::AddPieces(Vec3 origin, Vec3 min, Vec3 max, std::vector<Piece>& pieces) const {
  Piece piece;
  piece.a = position - HalfAxis() - origin;
  piece.b = position + HalfAxis() - origin;
  piece.radius = Radius();
  piece.min = glm::min(piece.a, piece.b) - piece.radius;
  piece.max = glm::max(piece.a, piece.b) + piece.radius;
  AddIfNear(piece, min, max, pieces);
}

// Box

std::unique_ptr<btCollisionShape> BoxShape::MakeSolid(bool) const {
  return std::make_unique<btBoxShape>(ToSolver(half * glm::abs(scale)));
}

bool BoxShape::Ray(Vec3 origin, Vec3 direction, RayHit& hit) const {
  const Quat back = glm::inverse(rotation);
  const Vec3 size = half * glm::abs(scale), from = back * (origin - position), way = back * direction;
  // Starts below 0 for a box not entered yet: one that holds the origin or lies behind it keeps a
  // negative value and is refused after the loop.
  float enter = -1, leave = hit.distance;
  int side = 0;
  for (int i = 0; i < 3; ++i) {
    if (way[i] == 0) {
      if (std::abs(from[i]) > size[i]) return false;
      continue;
    }
    const float towards = way[i] > 0 ? 1.0f : -1.0f;
    const float in = (-towards * size[i] - from[i]) / way[i];
    // The face entered last is the one that is hit. With size 1, from -5 and way 1, in is 4 and
    // leave becomes 6.
    if (in > enter) enter = in, side = i;
    leave = std::min(leave, (towards * size[i] - from[i]) / way[i]);
  }
  if (enter < 0 || enter > leave || enter >= hit.distance) return false;
  Vec3 normal(0);
  normal[side] = way[side] > 0 ? -1.0f : 1.0f;
  hit = {enter, rotation * normal};
  return true;
}

void BoxShape::AddPieces(Vec3 origin, Vec3 min, Vec3 max, std::vector<Piece>& pieces) const {
  const Vec3 size = half * glm::abs(scale);
  const Vec3 axes[] = {rotation * Vec3(size.x, 0, 0), rotation * Vec3(0, size.y, 0), rotation * Vec3(0, 0, size.z)};
  for (int i = 0; i < 3; ++i)
    for (const float sign : {-1.0f, 1.0f}) {
      const Vec3 out = axes[i] * sign, u = axes[(i + 1) % 3], v = axes[(i + 2) % 3];
      const Vec3 middle = position - origin + out;
      AddTriangle(middle - u - v, middle + u - v, middle + u + v, out, {}, min, max, pieces);
      AddTriangle(middle - u - v, middle + u + v, middle - u + v, out, {}, min, max, pieces);
    }
}

// Mesh

struct MeshTree {
  explicit MeshTree(std::shared_ptr<Mesh> source);
  ~MeshTree();
  static std::shared_ptr<MeshTree> For(const std::shared_ptr<Mesh>& mesh);

  // Held so that its address, the key in All, can't pass to another mesh while this tree lives.
  std::shared_ptr<Mesh> mesh;
  uint32_t version;
  // In the order of the mesh's own list. A copy: the mesh may change while rays are cast.
  std::vector<std::array<Vec3, 3>> corners;
  std::vector<int> order;
  // Points into corners and order, and shape points to it, so none of the three may be changed or
  // moved once the tree is built.
  btTriangleIndexVertexArray triangles;
  std::unique_ptr<btBvhTriangleMeshShape> shape;

 private:
  static std::unordered_map<const Mesh*, std::weak_ptr<MeshTree>>& All();
};

MeshTree::MeshTree(std::shared_ptr<Mesh> source) : mesh(std::move(source)), version(mesh->version) {
  const size_t count = mesh->positions.size();
  for (size_t i = 0; i + 2 < mesh->indices.size(); i += 3) {
    // A bad index leaves three zero corners instead of skipping the triangle, so that entry n
    // stays indices 3n..3n+2. Having no area, it is neither hit nor added.
    std::array<Vec3, 3> triangle{};
    const uint32_t* index = &mesh->indices[i];
    if (index[0] < count && index[1] < count && index[2] < count)
      for (size_t corner = 0; corner < 3; ++corner) triangle[corner] = mesh->positions[index[corner]];
    corners.push_back(triangle);
  }
  if (corners.empty()) return;
  order.resize(corners.size() * 3);
  std::iota(order.begin(), order.end(), 0);
  btIndexedMesh part;
  part.m_numTriangles = static_cast<int>(corners.size());
  part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(order.data());
  part.m_triangleIndexStride = 3 * sizeof(int);
  part.m_numVertices = static_cast<int>(order.size());
  part.m_vertexBase = reinterpret_cast<const unsigned char*>(corners.data());
  part.m_vertexStride = sizeof(Vec3);
  triangles.addIndexedMesh(part);
  shape = std::make_unique<btBvhTriangleMeshShape>(&triangles, true);
}

MeshTree::~MeshTree() {
  // When For has replaced an outdated tree, the entry already belongs to the new one and must
  // stay, so only an expired one is removed.
  if (auto entry = All().find(mesh.get()); entry != All().end() && entry->second.expired()) All().erase(entry);
}

std::unordered_map<const Mesh*, std::weak_ptr<MeshTree>>& MeshTree::All() {
  static std::unordered_map<const Mesh*, std::weak_ptr<MeshTree>> all;
  return all;
}

std::shared_ptr<MeshTree> MeshTree::For(const std::shared_ptr<Mesh>& mesh) {
  std::weak_ptr<MeshTree>& known = All()[mesh.get()];
  std::shared_ptr<MeshTree> tree = known.lock();
  if (!tree || tree->version != mesh->version) known = tree = std::make_shared<MeshTree>(mesh);
  return tree;
}

MeshShape::MeshShape(const Collider& owner, std::shared_ptr<Mesh> mesh, bool convex)
    : Shape(owner), tree(MeshTree::For(mesh)), convex(convex) {}

bool MeshShape::Follow(const SceneObject& object) {
  toWorld = object.LocalToWorld();
  // Shifts the mesh by centre, in the object's own frame. toMesh has to be taken after this, or
  // rays would miss the shift.
  toWorld[3] = toWorld * Vec4(centre, 1);
  toMesh = glm::inverse(toWorld);
  return Shape::Follow(object);
}

std::unique_ptr<btCollisionShape> MeshShape::MakeSolid(bool flying) const {
  if (!tree->shape) return nullptr;
  if (!flying && !convex) return std::make_unique<btScaledBvhTriangleMeshShape>(tree->shape.get(), ToSolver(scale));
  btConvexHullShape all(&tree->corners[0][0].x, static_cast<int>(tree->order.size()), sizeof(Vec3));
  btShapeHull hull(&all);
  hull.buildHull(all.getMargin());
  auto made = std::make_unique<btConvexHullShape>();
  for (int i = 0; i < hull.numVertices(); ++i)
    made->addPoint(ToSolver(FromSolver(hull.getVertexPointer()[i]) * scale), false);
  // The points were added without updating the box, so this must follow the last one.
  made->recalcLocalAabb();
  made->setMargin(0.01f);
  return made;
}

namespace {

struct RayOverTriangles : btNodeOverlapCallback {
  const std::array<Vec3, 3>* corners;
  Vec3 origin, way;
  RayHit* hit;

  void processNode(int, int triangle) override {
    const auto& [a, b, c] = corners[triangle];
    const Vec3 ab = b - a, ac = c - a, from = origin - a, front = glm::cross(ab, ac);
    const float closing = -glm::dot(way, front), distance = glm::dot(from, front);
    // closing is positive only against the front, so back faces drop out. Both sides stay
    // multiplied by closing, which saves the division for real hits.
    if (closing <= 0 || distance <= 0 || distance >= hit->distance * closing) return;
    // Neighbours overlap by a hair, so that no ray slips through between them.
    const Vec3 turn = glm::cross(from, way);
    // v and w are the weights of b and c, times closing. For corners (0, 0, 0), (1, 0, 0), (0, 1,
    // 0), an origin at (0.3, 0.2, 5) and way (0, 0, -1) they are 0.3 and 0.2, with closing 1 and
    // distance 5.
    const float v = glm::dot(ac, turn), w = -glm::dot(ab, turn), hair = closing * 1e-5f;
    if (v < -hair || w < -hair || v + w > closing + hair) return;
    *hit = {distance / closing, front, triangle};
  }
};

}  // namespace

bool MeshShape::Ray(Vec3 origin, Vec3 direction, RayHit& hit) const {
  const int before = std::exchange(hit.triangle, -1);
  RayOverTriangles search;
  search.corners = tree->corners.data();
  search.origin = Vec3(toMesh * Vec4(origin, 1));
  search.way = Vec3(toMesh * Vec4(direction, 0));  // as long as the scale makes it, so distances stay the world's
  search.hit = &hit;
  tree->shape->getOptimizedBvh()->reportRayOverlappingNodex(&search, ToSolver(search.origin),
                                                            ToSolver(search.origin + search.way * hit.distance));
  if (hit.triangle < 0) {
    hit.triangle = before;
    return false;
  }
  // Normals go by the transposed inverse, or uneven scales would tilt them: at scale (2, 1, 1) a
  // normal along (1, 1, 0) becomes one along (0.5, 1, 0).
  hit.normal = Normalise(glm::transpose(glm::mat3(toMesh)) * glm::normalize(hit.normal));
  return true;
}

void MeshShape::AddPieces(Vec3 origin, Vec3 min, Vec3 max, std::vector<Piece>& pieces) const {
  struct Nodes : btNodeOverlapCallback {
    const MeshShape* shape;
    Mat4 toAsker;
    glm::mat3 turn;
    Vec3 min, max;
    std::vector<Piece>* pieces;
    void processNode(int, int triangle) override {
      const auto& [a, b, c] = shape->tree->corners[static_cast<size_t>(triangle)];
      Piece piece;
      piece.triangle = triangle;
      AddTriangle(Vec3(toAsker * Vec4(a, 1)), Vec3(toAsker * Vec4(b, 1)), Vec3(toAsker * Vec4(c, 1)),
                  turn * glm::cross(b - a, c - a), piece, min, max, *pieces);
    }
  } nodes;
  nodes.shape = this;
  nodes.toAsker = toWorld;
  nodes.toAsker[3] -= Vec4(origin, 0);
  nodes.turn = glm::transpose(glm::mat3(toMesh));
  nodes.min = min, nodes.max = max;
  nodes.pieces = &pieces;

  // With absolute entries the matrix turns half a box into half of one that encloses it: turned by
  // 45 degrees, 1 by 1 grows to about 1.41 each way. Triangles found in the surplus are dropped by
  // AddIfNear, which compares with the asker's own box.
  glm::mat3 spread(toMesh);
  for (int i = 0; i < 3; ++i) spread[i] = glm::abs(spread[i]);
  const Vec3 middle = Vec3(toMesh * Vec4(origin + (min + max) * 0.5f, 1)), half = spread * ((max - min) * 0.5f);
  tree->shape->getOptimizedBvh()->reportAabbOverlappingNodex(&nodes, ToSolver(middle - half), ToSolver(middle + half));
}
