#include "fight/paint/Unfold.h"

#include "core/SettingUtil.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"

namespace {

constexpr float Slab = 2.5f;  // metres, of what paves the faces
constexpr float Gap = 3;      // pixels between two faces, for stamps that reach over the rim
constexpr int Round = 5;      // the material of what has no flat faces

// Triangles of one plane that touch each other.
struct Face {
  std::vector<size_t> triangles;  // their first index
  Vec3 right, up;                 // axes of its plane; wider than high
  Rectangle area;                 // metres along these
  Vec2 place{0};                  // of its corner in the square, metres
  bool looksDown = false;         // takes no ink
  bool swapped = false;           // `right` and `up` were

  // What the shader of ink makes edges with: centimetres. Round parts have none.
  Mesh::Weights Sizes(float alpha) const {
    const Vec2 size = glm::min(area.Size() * 100.0f, Vec2(32000));
    const auto width = static_cast<uint32_t>(size.x), height = static_cast<uint32_t>(size.y);
    const auto byte = [](uint32_t value) { return static_cast<uint8_t>(value & 255); };
    if (std::lround((1 - alpha) * 8) == Round) return {{0}, {255}};
    return {{byte(width), byte(width >> 8), byte(height), byte(height >> 8 | (swapped ? 128u : 0u))}, {255}};
  }
  Vec2 Of(Vec3 point) const { return {glm::dot(point, right), glm::dot(point, up)}; }
};

bool Touch(const Rectangle& a, const Rectangle& b) {
  constexpr float Near = 0.05f;
  return a.min.x <= b.max.x + Near && b.min.x <= a.max.x + Near && a.min.y <= b.max.y + Near &&
         b.min.y <= a.max.y + Near;
}

void Join(Face& face, const Face& other) {
  face.triangles.insert(face.triangles.end(), other.triangles.begin(), other.triangles.end());
  face.area = {glm::min(face.area.min, other.area.min), glm::max(face.area.max, other.area.max)};
}

std::vector<Face> FindFaces(const Mesh& mesh) {
  // By direction and distance from the origin, so that equal planes meet.
  std::map<std::array<int, 4>, std::vector<Face>> planes;
  for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
    const Vec3 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
               c = mesh.positions[mesh.indices[i + 2]];
    const Vec3 normal = Normalise(glm::cross(b - a, c - a));
    const auto round = [](float value, float parts) { return static_cast<int>(std::lround(value * parts)); };
    Face face{.triangles = {i}, .looksDown = normal.y < -0.8f};
    face.right = std::abs(normal.y) > 0.9f ? Right : Normalise(glm::cross(Up, normal));
    face.up = glm::cross(normal, face.right);
    face.area = {face.Of(a), face.Of(a)};
    for (const Vec3& corner : {b, c}) Join(face, {.area = {face.Of(corner), face.Of(corner)}});
    std::vector<Face>& plane =
        planes[{round(normal.x, 50), round(normal.y, 50), round(normal.z, 50), round(glm::dot(normal, a), 20)}];
    std::erase_if(plane, [&](const Face& other) {
      if (!Touch(face.area, other.area)) return false;
      Join(face, other);
      return true;
    });
    plane.push_back(std::move(face));
  }
  std::vector<Face> faces;
  for (auto& [plane, found] : planes)
    for (Face& face : found) {
      if (const Vec2 size = face.area.Size(); size.y > size.x) {
        std::swap(face.right, face.up);
        face.swapped = true;
        face.area = {{face.area.min.y, face.area.min.x}, {face.area.max.y, face.area.max.x}};
      }
      faces.push_back(std::move(face));
    }
  return faces;
}

// Rows from the highest face to the lowest. False when the square is too small.
bool Pack(std::vector<Face>& faces, float side, float gap) {
  Vec2 corner(gap);
  float row = 0;
  for (Face& face : faces) {
    if (face.looksDown) continue;
    const Vec2 size = face.area.Size();
    if (corner.x + size.x + gap > side) corner = {gap, corner.y + row + gap}, row = 0;
    if (corner.x + size.x + gap > side || corner.y + size.y + gap > side) return false;
    face.place = corner;
    corner.x += size.x + gap;
    row = std::max(row, size.y);
  }
  return true;
}

}  // namespace

std::shared_ptr<Mesh> Unfold::Faces(const Mesh& mesh, int pixels) {
  std::vector<Face> faces = FindFaces(mesh);
  std::stable_sort(faces.begin(), faces.end(),
                   [](const Face& a, const Face& b) { return a.area.Size().y > b.area.Size().y; });
  constexpr float Largest = 1000;
  float side = 1;
  // So many faces that their gaps alone would fill the square get narrower ones.
  for (float gap = Gap / static_cast<float>(pixels); !Pack(faces, side, side * gap);)
    if ((side *= 1.02f) > Largest) side = 1, gap /= 2;

  auto made = std::make_shared<Mesh>();
  made->name = mesh.name;
  for (const Face& face : faces) {
    std::unordered_map<uint32_t, uint32_t> corners;  // of this face: others have their own
    for (const size_t first : face.triangles)
      for (size_t i = first; i < first + 3; ++i) {
        const uint32_t old = mesh.indices[i];
        const auto [corner, added] = corners.emplace(old, static_cast<uint32_t>(made->positions.size()));
        made->indices.push_back(corner->second);
        if (!added) continue;
        made->positions.push_back(mesh.positions[old]);
        made->normals.push_back(mesh.normals[old]);
        made->colours.push_back(mesh.colours.empty() ? Colour() : mesh.colours[old]);
        made->uv.push_back((face.Of(mesh.positions[old]) - face.area.min) / Slab);
        made->weights.push_back(face.Sizes(mesh.colours.empty() ? 1 : mesh.colours[old].a));
        made->uv2.push_back(face.looksDown ? Vec2(0)
                                           : (face.place + face.Of(mesh.positions[old]) - face.area.min) / side);
      }
  }
  return made;
}

// What a part is made of, as the shader of ink knows it.
static int KindOf(std::string_view part) {
  static constexpr std::pair<std::string_view, int> kinds[] = {
      {"Container", 1}, {"Train", 1},      {"Machine", 1}, {"Tank", 1},  {"Belt", 1},    {"Cabin", 1},   {"Crate", 2},
      {"Ramp", 2},      {"Bench", 2},      {"Kiosk", 2},   {"Stall", 2}, {"Shed", 2},    {"Jetty", 2},   {"Boat", 2},
      {"Bridge", 2},    {"Platform", 2},   {"Wall", 3},    {"House", 3}, {"Tower", 3},   {"Station", 3}, {"Pillar", 3},
      {"Pavilion", 3},  {"Lighthouse", 3}, {"Fence", 3},   {"Hedge", 4}, {"Planter", 4}, {"Lawn", 4},    {"Island", 4},
      {"Cobbles", 3},   {"Sand", 6},       {"Snow", 6},    {"Rock", 6},  {"Tiles", 7},
  };
  for (const auto& [name, kind] : kinds)
    if (name == part) return kind;
  return 0;
}

// So that no ink is ever taken for the map.
static Colour Muted(const Colour& colour) {
  constexpr float Most = 0.26f;
  const float spread = std::max({colour.r, colour.g, colour.b}) - std::min({colour.r, colour.g, colour.b}),
              grey = 0.3f * colour.r + 0.59f * colour.g + 0.11f * colour.b;
  return spread > Most ? Lerp(Colour{grey, grey, grey, colour.a}, colour, Most / spread) : colour;
}

// The rounded edges of a box would be hundreds of faces. The shader has its own.
static std::shared_ptr<Mesh> Plain(const std::shared_ptr<Mesh>& mesh) {
  constexpr size_t OfRounded = 6 * 8 * 8;  // corners
  if (mesh->positions.size() != OfRounded) return mesh;
  Vec3 min, max;
  mesh->Bounds(min, max);
  return Mesh::Box(max - min);
}

std::shared_ptr<Mesh> Unfold::TakeParts(SceneObject& map, int pixels) {
  Mesh all;
  const Mat4 toMap = glm::inverse(map.LocalToWorld());
  for (const Ref<MeshVisual>& part : map.AllBelow<MeshVisual>(false)) {
    SceneObject& object = part->Object();
    if (!part->mesh || !object.Get<MeshCollider>() || object.Layer() != SettingUtil::floorObjectLayer) continue;
    const std::shared_ptr<Mesh> mesh = Plain(part->mesh);
    all.colours.resize(all.positions.size());
    all.Append(*mesh, toMap * object.LocalToWorld());
    Colour colour = Muted(part->OwnMaterial().GetColour("_Color"));
    const bool isBox = mesh->positions.size() == 24;
    colour.a = 1 - static_cast<float>(isBox ? KindOf(object.Name()) : Round) / 8;
    all.colours.resize(all.positions.size());
    for (size_t i = all.positions.size() - mesh->positions.size(); i < all.positions.size(); ++i)
      all.colours[i] = all.colours[i] * colour;
    object.SetActive(false);
  }
  return all.indices.empty() ? nullptr : Faces(all, pixels);
}
