/*
 * Gathers the mesh visuals below a Joined object, splits them into groups of like look and writes
 * one table of places and colours for the groups to be shown. Follow drives it: a changed tree
 * version leads to Collect, AsBefore looks for changes that nobody reports, Sort hands out group
 * numbers, MakeGroups builds groups from them and Place fills their rows. The figures share the
 * list of enabled ones and two stale flags, raised at a change and lowered by Follow. Draws reads
 * the sorted list that Follow left, so its answers are as old as the last Follow.
 */
#include "engine/render/joined.h"

#include "engine/render/gpu.h"

static const RegisterComponent<Joined> registered;
static std::vector<Joined*> all;
static std::vector<const Visual*> joined;  // sorted
static bool joinedStale = true;

namespace {

// Only the first material counts. The fallback is static so that its address stays the same, which
// AsBefore compares.
const Material& MaterialOf(const MeshVisual& visual) {
  static const Material plain;
  return visual.materials.empty() || !visual.materials[0] ? plain : *visual.materials[0];
}

Colour ColourOf(const Material& material) { return material.GetColour("_Color") * material.GetColour("_TintColor"); }

// All that parts of one group have in common.
struct Look {
  explicit Look(const MeshVisual& visual) : Look(MaterialOf(visual), visual.Object().Layer()) {}
  Look(const Material& material, int layer)
      : shader(material.shader),
        layer(layer),
        queue(material.queue),
        texture(material.GetTexture("_MainTex").get()),
        scale(material.textureScale),
        offset(material.textureOffset),
        self(material.GetColour("_SelfColor")),
        glow(material.GetColour("_EmisColor", {0, 0, 0, 0})),
        paint(material.GetColour("_PaintColor")),
        rim(material.GetColour("_RimColor")),
        painted(material.GetFloat("_PaintValue")),
        wet(material.GetFloat("_Wet", -1)),
        level(material.GetFloat("_OpacityClip_L", -1)),
        outline(material.GetFloat("_Outline")) {
    // A lit part's colour travels in its own row, see Place, so a red and a blue one may share a
    // group. For other shaders the colour is compared and keeps them apart.
    if (shader != "lit") colour = ColourOf(material);
  }
  bool operator==(const Look&) const = default;

  // Points into the material's own string, so a Look is good only while that material lives
  // unchanged. Sort empties its list of them before it reads any.
  std::string_view shader;
  int layer, queue;
  const Texture* texture;
  Vec2 scale, offset;
  Colour self, glow, paint, rim, colour;
  float painted, wet, level, outline;
};

// What blends is joined only where the order doesn't show.
bool CanJoin(const MeshVisual& visual) {
  // Null meshes are turned away here, which lets MakeGroups and Place use the mesh of a grouped
  // part without asking.
  const std::string& shader = MaterialOf(visual).shader;
  return visual.mesh && !visual.mesh->indices.empty() && visual.mesh->parts.size() < 2 && !visual.lightmap &&
         (shader == "lit" || (shader == "unlit" && !MaterialOf(visual).GetTexture("_MainTex")));
}

}  // namespace

Joined::Group::~Group() { Gpu::Free(*this); }

void Joined::OnEnabled() {
  all.push_back(this);
  // A Follow that ran while this figure was off has lowered the flag without sorting it, so
  // changed looks could otherwise be missed.
  joinedStale = looksStale = true;
}

void Joined::OnDisabled() {
  std::erase(all, this);
  joinedStale = true;
}

bool Joined::Draws(const Visual& visual) { return std::ranges::binary_search(joined, &visual); }

const std::vector<Joined::Group*>& Joined::Follow() {
  static std::vector<Group*> shown;
  static std::vector<Vec4> rows;
  shown.clear();
  rows.clear();
  for (Joined* const figure : all) {
    const uint32_t now = figure->Object().TreeVersion();
    const bool others = std::exchange(figure->tree, now) != now && figure->Collect();
    // AsBefore is skipped once the parts differ, because the groups hold bare pointers to visuals
    // that may be gone.
    const bool same = !others && figure->AsBefore();
    // Sort stands before `!same` so that it runs in either case and MakeGroups finds fresh
    // numbers. When a lit part merely got another `_Color`, Sort finds no other group and the old
    // groups stay.
    if ((!same || looksStale) && (figure->Sort() || !same)) figure->MakeGroups();
    for (const auto& group : figure->groups)
      if (group->parts.size() > 1 && Place(*group, rows)) shown.push_back(group.get());
  }
  looksStale = false;
  rows.resize(rows.size() + Most * 4, Vec4(0));  // each group may read as many
  Gpu::PlaceParts(rows);
  // Asked only after the loop, since MakeGroups raises the flag in it.
  if (!std::exchange(joinedStale, false)) return shown;
  joined.clear();
  for (const Joined* const figure : all)
    for (const auto& group : figure->groups)
      if (group->parts.size() > 1) joined.insert(joined.end(), group->parts.begin(), group->parts.end());
  std::ranges::sort(joined);
  return shown;
}

// Whether other parts are there than before.
bool Joined::Collect() {
  const std::vector<Part> before = std::exchange(parts, {});
  Object().Walk([&](SceneObject& node) {
    // Visuals of an object with a Joined of its own are left to that one.
    if (&node != &Object() && node.Get<Joined>()) return false;
    for (Component* const component : node.Components())
      if (auto* const visual = dynamic_cast<MeshVisual*>(component)) {
        const size_t i = parts.size();
        // The old number is kept where the same visual has the same index, so that a later Sort
        // reports only real changes; -1 marks a new or shifted part.
        parts.push_back({visual, i < before.size() && before[i].visual == visual ? before[i].group : -1});
      }
    return true;
  });
  return !std::ranges::equal(parts, before, {}, &Part::visual, &Part::visual);
}

// Finds the group of each part; true when one has another than before.
bool Joined::Sort() {
  struct Kind {
    Look look;
    size_t count;
  };
  static std::vector<Kind> kinds;
  kinds.clear();
  bool changed = false;
  for (Part& part : parts) {
    const MeshVisual* const visual = part.visual.Get();
    int group = -1;
    if (visual && CanJoin(*visual)) {
      const Look look(*visual);
      // A full kind is passed over: 250 parts of one look get the numbers 0, 1 and 2, with 100,
      // 100 and 50 parts. Numbers rise without gaps, so no group that MakeGroups builds stays
      // empty.
      const auto kind =
          std::ranges::find_if(kinds, [&](const Kind& known) { return known.count < Most && known.look == look; });
      group = static_cast<int>(kind - kinds.begin());
      if (kind == kinds.end())
        kinds.push_back({look, 1});
      else
        ++kind->count;
    }
    changed |= std::exchange(part.group, group) != group;
  }
  return changed;
}

// Whether what doesn't go through Material::Set is as it was.
bool Joined::AsBefore() const {
  // Has to come first: the loop below follows the groups' bare pointers, which are good only while
  // the visuals live.
  if (!std::ranges::all_of(parts, [](const Part& part) { return part.group < 0 || part.visual; })) return false;
  for (const auto& group : groups) {
    const int layer = group->parts[0]->Object().Layer();
    const Material& first = MaterialOf(*group->parts[0]);
    for (size_t i = 0; i < group->parts.size(); ++i) {
      const MeshVisual& part = *group->parts[i];
      const Material& material = MaterialOf(part);
      // The mesh is compared before its version is read. A group's mesh is never null, so a part
      // that lost its own differs here and is not followed further.
      if (part.mesh != group->meshes[i].first || part.mesh->version != group->meshes[i].second || part.lightmap ||
          &material != group->materials[i] || part.Object().Layer() != layer || material.shader != first.shader ||
          material.queue != first.queue || material.textureScale != first.textureScale ||
          material.textureOffset != first.textureOffset)
        return false;
    }
  }
  return true;
}

void Joined::MakeGroups() {
  joinedStale = true;
  const std::vector<std::unique_ptr<Group>> before = std::exchange(groups, {});
  for (const Part& part : parts) {
    if (part.group < 0) continue;
    while (groups.size() <= static_cast<size_t>(part.group)) groups.push_back(std::make_unique<Group>());
    Group& group = *groups[static_cast<size_t>(part.group)];
    group.figure = this;
    group.parts.push_back(part.visual.Get());
    group.meshes.emplace_back(part.visual->mesh, part.visual->mesh->version);
    group.materials.push_back(&MaterialOf(*part.visual));
  }
  // A new group with the same meshes, versions and order takes over what the card has already.
  // Swapping leaves the old group with zeros, so its end doesn't free the handles, and a second
  // new group with equal meshes passes it over.
  for (const auto& group : groups)
    for (const auto& old : before)
      if (old->meshes == group->meshes &&
          std::ranges::any_of(old->shapes, [](const auto& shape) { return shape.handles[0]; })) {
        std::swap(old->shapes, group->shapes);
        break;
      }
}

// False when all of it is hidden.
bool Joined::Place(Group& group, std::vector<Vec4>& rows) {
  constexpr size_t Step = 16;  // cards read from multiples of 256 bytes
  bool shown = false;
  // Rounds up to the next multiple of 16 rows, at 16 bytes a row. Five parts take rows 0 to 19, so
  // the next group starts at (20 + 15) / 16 * 16 = 32.
  group.firstRow = (rows.size() + Step - 1) / Step * Step;
  rows.resize(group.firstRow + group.parts.size() * 4, Vec4(0));
  for (size_t i = 0; i < group.parts.size(); ++i) {
    const MeshVisual& part = *group.parts[i];
    // The rows of a hidden part stay zero, so the others keep their index.
    if (!Shows(part)) continue;
    const Mat4& place = part.Object().LocalToWorld();
    Vec4* const own = &rows[group.firstRow + i * 4];
    // The matrix is indexed by column first; this lays its upper three rows out one by one. The
    // fourth is left out, being 0, 0, 0, 1 for a plain placement.
    for (int row = 0; row < 3; ++row) own[row] = {place[0][row], place[1][row], place[2][row], place[3][row]};
    const Colour colour = ColourOf(MaterialOf(part));
    own[3] = {colour.r, colour.g, colour.b, colour.a};
    Vec3 min, max;
    part.mesh->Bounds(min, max);
    // The world box round a turned box: its middle goes through the matrix, and the absolute
    // columns tell how far the half sides reach. A cube of side 2 turned by 45 degrees about y
    // reaches 1.41 along x and z, and 1 along y.
    const Vec3 middle = Vec3(place * Vec4((min + max) * 0.5f, 1)), half = (max - min) * 0.5f;
    const Vec3 reach =
        glm::abs(Vec3(place[0])) * half.x + glm::abs(Vec3(place[1])) * half.y + glm::abs(Vec3(place[2])) * half.z;
    // The first shown part starts the box afresh, so nothing of the last frame's remains.
    group.min = shown ? glm::min(group.min, middle - reach) : middle - reach;
    group.max = shown ? glm::max(group.max, middle + reach) : middle + reach;
    shown = true;
  }
  return shown;
}
