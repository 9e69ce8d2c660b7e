/*
 * Builds the triangle lists of simple shapes and looks after their normals and bounds. Round
 * shapes are outlines that Lathe turns about the y axis; Tapered bends a Box, and Cylinder appends
 * separate pieces. Whoever writes the lists of a mesh in use has to call Changed afterwards: the
 * raised version is what tells Bounds that its kept box is out of date.
 */
#include "engine/render/mesh.h"

#include "engine/render/gpu.h"

Mesh::~Mesh() { Gpu::Free(*this); }

void Mesh::ComputeNormals() {
  normals.assign(positions.size(), Vec3(0));
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    const uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
    // Its length is twice the area, so large triangles count more.
    const Vec3 normal = glm::cross(positions[b] - positions[a], positions[c] - positions[a]);
    // Triangles that share a vertex blend their normals into a smooth surface; where vertices are
    // doubled, the edge stays sharp.
    for (const uint32_t corner : {a, b, c}) normals[corner] += normal;
  }
  for (Vec3& normal : normals) normal = Normalise(normal);
  Changed();
}

void Mesh::Bounds(Vec3& min, Vec3& max) const {
  // The kept version starts at 0 and the mesh's at 1, so the first call measures. Positions
  // written without Changed still give the old box. An empty mesh gives a single point at zero.
  if (boundsVersion != version) {
    boundsMin = boundsMax = positions.empty() ? Vec3(0) : positions[0];
    for (const Vec3& position : positions) {
      boundsMin = glm::min(boundsMin, position);
      boundsMax = glm::max(boundsMax, position);
    }
    boundsVersion = version;
  }
  min = boundsMin;
  max = boundsMax;
}

template <class Value>
static void Extend(std::vector<Value>& list, const std::vector<Value>& more, size_t before, size_t added,
                   Value otherwise) {
  // Keeps a list either empty or at one entry per vertex. When 3 vertices with colours join 4
  // without, the first resize makes 4 defaults and the insert brings 7; in the opposite case the
  // last resize fills up the end.
  if (list.empty() && more.empty()) return;
  list.resize(before, otherwise);
  list.insert(list.end(), more.begin(), more.end());
  list.resize(before + added, otherwise);
}

// Takes over vertices and triangles only. Parts, bones and bind poses stay as they are, so the
// other's weights count in this mesh's bones. The other must not be this mesh itself, whose lists
// grow while they are read.
void Mesh::Append(const Mesh& other, const Mat4& place) {
  const size_t before = positions.size(), added = other.positions.size();
  // Keeps normals upright on their surface under uneven scale: stretched to double along x, the
  // normal of a slope goes from (1, 1, 0) to (0.5, 1, 0) before it is normalised. The matrix needs
  // an inverse, so no axis may be scaled to 0.
  const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
  Extend(uv, other.uv, before, added, Vec2(0));
  Extend(uv2, other.uv2, before, added, Vec2(0));
  Extend(colours, other.colours, before, added, Colour());
  // Vertices without weights hang wholly on bone 0.
  Extend(weights, other.weights, before, added, Weights{{0}, {255}});
  for (const Vec3& position : other.positions) positions.emplace_back(place * Vec4(position, 1));
  for (const Vec3& normal : other.normals) normals.push_back(Normalise(turn * normal));
  // A mirrored part turns inside out unless its triangles are turned round.
  const bool mirrored = glm::determinant(glm::mat3(place)) < 0;
  for (size_t i = 0; i + 2 < other.indices.size(); i += 3)
    for (const size_t corner : {size_t{0}, size_t{mirrored ? 2u : 1u}, size_t{mirrored ? 1u : 2u}})
      indices.push_back(other.indices[i + corner] + static_cast<uint32_t>(before));
  Changed();
}

namespace {

// The corners go round the edge in order, and their direction decides which side is the front.
void Quad(Mesh& mesh, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  for (const uint32_t index : {a, b, c, a, c, d}) mesh.indices.push_back(index);
}

// Turned about the y axis: pairs of radius and height from bottom to top.
std::shared_ptr<Mesh> Lathe(const std::vector<Vec2>& profile, int segments) {
  auto mesh = std::make_shared<Mesh>();
  const auto around = static_cast<uint32_t>(segments);
  // One column more than there are segments: the last lies on the first but has the other end of
  // the texture.
  for (size_t ring = 0; ring < profile.size(); ++ring)
    for (uint32_t i = 0; i <= around; ++i) {
      const float fraction = static_cast<float>(i) / static_cast<float>(around), angle = fraction * 2 * Pi;
      mesh->positions.emplace_back(profile[ring].x * std::sin(angle), profile[ring].y,
                                   profile[ring].x * std::cos(angle));
      mesh->uv.emplace_back(1 - fraction, 1 - static_cast<float>(ring) / static_cast<float>(profile.size() - 1));
    }
  for (uint32_t ring = 0; ring + 1 < profile.size(); ++ring)
    for (uint32_t i = 0; i < around; ++i) {
      // With 16 segments a ring has 17 vertices, so the first quad of ring 1 starts at 17 and the
      // vertex above it is 34.
      const uint32_t first = ring * (around + 1) + i, above = first + around + 1;
      Quad(*mesh, first, first + 1, above + 1, above);
    }
  mesh->ComputeNormals();
  // The seam's two columns share a normal.
  for (uint32_t ring = 0; ring < profile.size(); ++ring) {
    // Each of the two columns got only the triangles on its own side, so this has to follow
    // ComputeNormals.
    Vec3& start = mesh->normals[ring * (around + 1)];
    Vec3& end = mesh->normals[ring * (around + 1) + around];
    start = end = Normalise(start + end);
  }
  return mesh;
}

}  // namespace

std::shared_ptr<Mesh> Mesh::Sphere(float radius, int segments) {
  std::vector<Vec2> profile;
  const int rings = std::max(4, segments / 2);
  for (int i = 0; i <= rings; ++i) {
    const float angle = Pi * static_cast<float>(i) / static_cast<float>(rings);
    profile.emplace_back(std::sin(angle) * radius, -std::cos(angle) * radius);
  }
  auto mesh = Lathe(profile, segments);
  // The direction from the centre is exact, also at the poles, where triangles without area add
  // nothing. The radius must not be 0.
  for (size_t i = 0; i < mesh->positions.size(); ++i) mesh->normals[i] = mesh->positions[i] / radius;
  return mesh;
}

std::shared_ptr<Mesh> Mesh::Capsule(float radius, float height, int segments) {
  std::vector<Vec2> profile;
  const int rings = std::max(segments < 8 ? 2 : 3, segments / 4);
  // `height` includes both caps. Radius 0.5 and height 2 leave 0.5 on either side of the centre
  // for the straight wall; a height below two radii gives a sphere.
  const float middle = std::max(0.0f, height * 0.5f - radius);
  // Both halves contain the widest ring, one at -middle and one at +middle, and the wall is what
  // Lathe spans between them.
  for (int half = 0; half < 2; ++half)
    for (int i = 0; i <= rings; ++i) {
      const float angle = Pi * 0.5f * (static_cast<float>(i) / static_cast<float>(rings) + static_cast<float>(half));
      profile.emplace_back(std::sin(angle) * radius, -std::cos(angle) * radius + (half ? middle : -middle));
    }
  return Lathe(profile, segments);
}

std::shared_ptr<Mesh> Mesh::Cylinder(float bottom, float top, float height, int segments) {
  // Edges are doubled so that they stay sharp.
  const float half = height / 2;
  // Lower lid, wall and upper lid follow the outline from the axis outwards, up and back in, so
  // that they all face out.
  auto mesh = Lathe({{0, -half}, {bottom, -half}}, segments);
  mesh->Append(*Lathe({{bottom, -half}, {top, half}}, segments), Mat4(1));
  mesh->Append(*Lathe({{top, half}, {0, half}}, segments), Mat4(1));
  return mesh;
}

std::shared_ptr<Mesh> Mesh::Turned(const std::vector<Vec2>& outline, int segments) { return Lathe(outline, segments); }

std::shared_ptr<Mesh> Mesh::Plane(Vec2 size, int cells) {
  auto mesh = std::make_shared<Mesh>();
  const auto count = static_cast<uint32_t>(std::max(1, cells));
  for (uint32_t z = 0; z <= count; ++z)
    for (uint32_t x = 0; x <= count; ++x) {
      const Vec2 fraction = Vec2(x, z) / static_cast<float>(count);
      mesh->positions.emplace_back((fraction.x - 0.5f) * size.x, 0, (fraction.y - 0.5f) * size.y);
      mesh->uv.emplace_back(fraction.x, 1 - fraction.y);
    }
  for (uint32_t z = 0; z < count; ++z)
    for (uint32_t x = 0; x < count; ++x) {
      const uint32_t first = z * (count + 1) + x, next = first + count + 1;
      // Goes along z before x, which turns the front upwards.
      Quad(*mesh, first, next, next + 1, first + 1);
    }
  mesh->ComputeNormals();
  return mesh;
}

std::shared_ptr<Mesh> Mesh::Box(Vec3 size, float rounding, int steps) {
  auto mesh = std::make_shared<Mesh>();
  // More than half of the shortest side would turn `inner` negative.
  rounding = std::min(rounding, std::min({size.x, size.y, size.z}) * 0.5f);
  const Vec3 inner = size * 0.5f - rounding;
  // Where a face's grid lines lie beyond the flat part: at equal angles of the rounded edge.
  std::vector<float> lines;
  // With 3 steps the lines are 1, 0.577, 0.268 and 0 roundings beyond the flat part, which makes 7
  // cells a side. Without rounding only 0 is left, and a face is a single cell.
  for (int i = rounding > 0 ? steps : 0; i >= 0; --i)
    lines.push_back(std::tan(Pi / 4 * static_cast<float>(i) / static_cast<float>(steps)));
  const auto cells = static_cast<uint32_t>(lines.size()) * 2 - 1;
  const auto line = [&](uint32_t i, int axis) {
    const bool low = i < lines.size();
    const float beyond = inner[axis] + rounding * lines[low ? i : cells - i];
    return low ? -beyond : beyond;
  };
  for (int face = 0; face < 6; ++face) {
    // Taken in turn, so that u cross v points along the axis. The lower faces look the other way
    // and therefore get their corners in reverse below.
    const int axis = face / 2, u = (axis + 1) % 3, v = (axis + 2) % 3;
    const float side = face % 2 ? 1.0f : -1.0f;
    const auto first = static_cast<uint32_t>(mesh->positions.size());
    for (uint32_t j = 0; j <= cells; ++j)
      for (uint32_t i = 0; i <= cells; ++i) {
        Vec3 point, normal(0);
        point[axis] = side * size[axis] * 0.5f;
        point[u] = line(i, u);
        point[v] = line(j, v);
        normal[axis] = side;
        if (rounding > 0) {
          // The point on the sharp box is drawn towards the nearest point of the inner box until
          // it is one rounding away. For size 2 and rounding 0.5 the corner (1, 1, 1) has its core
          // at 0.5 and ends at 0.789 on each axis. On the flat part nothing moves.
          const Vec3 core = glm::clamp(point, -inner, inner);
          normal = Normalise(point - core);
          point = core + normal * rounding;
        }
        mesh->positions.push_back(point);
        mesh->normals.push_back(normal);
        mesh->uv.push_back(Vec2(i, j) / static_cast<float>(cells));
      }
    for (uint32_t j = 0; j < cells; ++j)
      for (uint32_t i = 0; i < cells; ++i) {
        const uint32_t a = first + j * (cells + 1) + i, b = a + 1, c = a + cells + 2, d = a + cells + 1;
        if (side > 0)
          Quad(*mesh, a, b, c, d);
        else
          Quad(*mesh, a, d, c, b);
      }
  }
  return mesh;
}

std::shared_ptr<Mesh> Mesh::Tapered(Vec3 size, const Rectangle& top) {
  auto mesh = Box(size);
  const Vec2 whole(size.x, size.z);
  for (Vec3& point : mesh->positions) {
    if (point.y < 0) continue;
    // From a share of the whole to a share of the top and back: at width 4 with a top from 0.25 to
    // 0.75, x = 2 has share 1, becomes 0.75 and lands at 1.
    const Vec2 moved = (glm::mix(top.min, top.max, Vec2(point.x, point.z) / whole + 0.5f) - 0.5f) * whole;
    point = {moved.x, point.y, moved.y};
  }
  // Where corners met, nothing is left of their triangles.
  std::vector<uint32_t> left;
  for (size_t i = 0; i + 2 < mesh->indices.size(); i += 3) {
    const auto at = [&](size_t corner) { return mesh->positions[mesh->indices[i + corner]]; };
    if (glm::length(glm::cross(at(1) - at(0), at(2) - at(0))) < 1e-6f) continue;
    left.insert(left.end(), mesh->indices.begin() + static_cast<std::ptrdiff_t>(i),
                mesh->indices.begin() + static_cast<std::ptrdiff_t>(i) + 3);
  }
  mesh->indices = std::move(left);
  // The sides lean now, so the normals from Box no longer fit. Its faces share no vertices, which
  // keeps the edges sharp.
  mesh->ComputeNormals();
  return mesh;
}
