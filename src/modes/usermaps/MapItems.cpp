/*
 * Turns records into objects of the scene. NameOf finds the art's name for an item, and the start
 * of that name decides the way: a family is built as a mesh from the measures in the row, a row
 * with a monster loads its model, and all else is copied from a template. InstanceObject then
 * places the object and SetUp hands over its settings. Join has to wait until both partners are
 * made, as it looks them up by id.
 */
#include "modes/usermaps/MapItems.h"

#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/FlyController.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/PaintColorController.h"
#include "modes/MapTables.h"
#include "modes/MonsterDieSummonObject.h"
#include "modes/PatrolMonster.h"
#include "modes/usermaps/UGCData.h"

namespace {

using MakeMesh = std::shared_ptr<Mesh> (*)(Vec3 size);

std::shared_ptr<Mesh> Box(Vec3 size) { return Mesh::Box(size); }
// The radius comes from size.x alone, here and in Rock; size.z has no effect on them.
std::shared_ptr<Mesh> Round(Vec3 size) { return Mesh::Cylinder(size.x / 2, size.x / 2, size.y, 28); }
// The profile goes from the bottom up as pairs of radius and height. With a size of 4 x 2 the rock
// is 2 wide from its axis at height -0.3, and the last radius of 0 closes the top.
std::shared_ptr<Mesh> Rock(Vec3 size) {
  const float r = size.x / 2, h = size.y / 2;
  return Mesh::Turned({{r * 0.9f, -h}, {r, -h * 0.3f}, {r * 0.8f, h * 0.5f}, {r * 0.4f, h}, {0, h}}, 9);
}

// Rises along z.
std::shared_ptr<Mesh> Ramp(Vec3 size) {
  auto mesh = std::make_shared<Mesh>();
  const Vec3 h = size * 0.5f;
  // Splits a face into a fan of triangles about its first corner: four corners give 0 1 2 and 0 2
  // 3. Faces share no vertices, so that each can have normals of its own.
  const auto face = [&](std::initializer_list<Vec3> corners) {
    const auto first = static_cast<uint32_t>(mesh->positions.size());
    for (const Vec3& corner : corners) mesh->positions.push_back(corner), mesh->uv.emplace_back(0);
    for (uint32_t i = 2; i < corners.size(); ++i)
      for (const uint32_t corner : {0u, i - 1, i}) mesh->indices.push_back(first + corner);
  };
  // a to d are the bottom, e and f the upper edge at the far end of z. The faces below list their
  // corners so that the cross product of the first two edges points outwards; another order would
  // turn a face inside out.
  const Vec3 a{-h.x, -h.y, -h.z}, b{h.x, -h.y, -h.z}, c{h.x, -h.y, h.z}, d{-h.x, -h.y, h.z}, e{h.x, h.y, h.z},
      f{-h.x, h.y, h.z};
  face({a, f, e, b});  // the way up
  face({d, c, e, f});  // the high end
  face({a, d, f});
  face({b, e, c});
  face({a, b, c, d});
  mesh->ComputeNormals();
  return mesh;
}

struct Family {
  std::string_view start;  // of the names
  MakeMesh make;
  const char* material;  // what the ink's shader takes it for
  const char* colour;
  bool takesInk = true;
};
// FamilyOf takes the first start that fits, so a longer one has to stand before a shorter one that
// it contains: ULandSlip_Iron after ULandSlip would become a plain ramp. The underscore in "Rock_"
// keeps RockByobu out.
constexpr Family Families[] = {{"Box_A", Box, "Wall", "#a9b4c4"},
                               {"Box_B", Ramp, "Ramp", "#a8986c"},
                               {"Box_C", Box, "Platform", "#8a93a8"},
                               {"WireGauze", Box, "Fence", "#c9d2e6", false},
                               {"CircleDais_Iron", Round, "Dais", "#8b93a6"},
                               {"CircleDais_Rock", Round, "Dais", "#b9b0a2"},
                               {"Container", Box, "Container", "#d98a6a"},
                               {"Rock_", Rock, "Rock", "#9a958c"},
                               {"RockByobu", Box, "Wall", "#b3aa9b"},
                               {"ULandSlip_Iron", Ramp, "Machine", "#8b93a6"},
                               {"ULandSlip", Ramp, "Ramp", "#a98f72"}};

std::string NameOf(int item) {
  if (item == UGCData::Relive1) return "fuhuodian1_1";
  if (item == UGCData::Relive2) return "fuhuodian2_1";
  const UgcElement* const row = GameCache::ugcelements.Find(item);
  // A monster's art comes from its own row, and from the element's Model only if that row is
  // missing. Without art the name is empty, which fits no family.
  const MonsterData* const monster = row && row->Monster ? GameCache::MonsterDataLists.Find(row->Monster) : nullptr;
  const ArtResource* const art =
      row ? GameCache::ArtResource.Find(monster ? monster->MonsterModel : row->Model) : nullptr;
  return art ? art->Url : std::string();
}

const Family* FamilyOf(std::string_view name) {
  const auto found =
      std::ranges::find_if(Families, [&](const Family& family) { return name.starts_with(family.start); });
  return found == std::end(Families) ? nullptr : &*found;
}

std::shared_ptr<Material> Painted(const char* colour) {
  // The weak pointers let a material go with its last user, and the next call makes a new one. The
  // keys only point at their text, so `colour` has to live as long as the program, as the literals
  // in Families do.
  static std::map<std::string_view, std::weak_ptr<Material>> known;  // equal things are drawn together
  std::shared_ptr<Material> material = known[colour].lock();
  if (material) return material;
  material = std::make_shared<Material>();
  material->Set("_Color", Colour::Hex(colour));
  known[colour] = material;
  return material;
}

Ref<SceneObject> Build(const Family& family, const UgcElement& row, const Ref<SceneObject>& parent) {
  // No side is shorter than 1, so a row with a 0 still gives a solid body.
  const Vec3 size = glm::max(Vec3(row.Long, row.high, row.Wide), Vec3(1));
  const Ref<SceneObject> root = SceneObject::Make(NameOf(row.ID), parent);
  const Ref<SceneObject> shape = SceneObject::Make(family.material, root);
  // What takes no ink is a thin sheet, 0.2 deep whatever the row says, and lies on a layer of its
  // own.
  const Vec3 shown = family.takesInk ? size : Vec3(size.x, size.y, 0.2f);
  // The meshes are centred, so half the height lifts the foot to the root's origin: a block 3 high
  // sits at 1.5.
  shape->SetLocalPosition({0, shown.y / 2, 0});
  shape->SetLayer(family.takesInk ? SettingUtil::floorObjectLayer : SettingUtil::taiziLayer);
  MeshVisual& visual = *shape->Add<MeshVisual>();
  visual.mesh = family.make(shown);
  visual.SetMaterial(Painted(family.colour));
  shape->Add<MeshCollider>()->SetMesh(visual.mesh);
  return root;
}

// Names with a number at their end share what has none.
Ref<SceneObject> GetGameObject(const std::string& name, const Ref<SceneObject>& parent) {
  std::string path = "MapItems/" + name;
  // Only a name without a template of its own is shortened: "fuhuodian2_1" then looks for
  // "fuhuodian". The slash in the path makes sure that something is found to cut after.
  if (!BuiltIn::Has(path)) path = path.substr(0, path.find_last_not_of("0123456789_") + 1);
  const auto source = BuiltIn::Has(path) ? BuiltIn::Load<SceneObject>(path) : nullptr;
  return source ? SceneObject::Copy(*source, parent) : nullptr;
}

Ref<SceneObject> MakeMonster(const std::string& name, const Ref<SceneObject>& parent) {
  Ref<SceneObject> monster;
  // `monster` is read right after this call, so the function relies on being called back before
  // GetNewGameObject returns.
  ScenesManager::GetNewGameObject("Model/Monsters/" + name + ".rs", [&](Ref<SceneObject> made) { monster = made; });
  if (monster) monster->SetParent(parent);
  return monster;
}

}  // namespace

// What its builder set about it.
static void SetUp(const UGCData& record, const SceneObject& made) {
  std::vector<int> values;
  for (const UGCAttribute attribute : UGCData::AttributesOf(record.ugcItem)) values.push_back(record.Get(attribute));
  // InitProperty takes three values whatever the item has: clocks have two, so their third is 0.
  // The order is that of AttributesOf.
  values.resize(3);  // the most that a table has
  if (const Ref<MapTable> table = made.GetBelow<MapTable>()) table->InitProperty(values[0], values[1], values[2]);
  const Ref<PatrolMonster> monster = made.GetBelow<PatrolMonster>();
  if (!monster) return;
  monster->DropType = record.Get(dropType);
  monster->AttType = record.Get(attackType);
  // 0 seconds means that the monster doesn't come back.
  if (const int seconds = record.Get(refreshTime))
    MonsterDieSummonObject::Repeat(monster->Object(), static_cast<float>(seconds));
}

// A pad throws people to the thing that belongs to it.
void MapItems::Join(const UGCData& record, const std::map<int, Ref<SceneObject>>& made) {
  // A partner that is no longer on the map leaves the pad as it was.
  const auto thing = made.find(record.dataID), partner = made.find(record.TargetID());
  if (thing == made.end() || partner == made.end() || !thing->second) return;
  if (const Ref<FlyTrigger> pad = thing->second->GetBelow<FlyTrigger>()) pad->nextPoint = partner->second;
}

MapItems::Space MapItems::SpaceOf(const SceneObject& thing) {
  // This point stands for things with nothing visible. The first corner replaces it, or the space
  // would always reach to the thing's origin.
  Space space{thing.Position(), thing.Position()};
  bool isFirst = true;
  for (const Ref<MeshVisual>& part : thing.AllBelow<MeshVisual>(false)) {
    Vec3 ends[2];
    if (!part->mesh || !part->visible) continue;
    part->mesh->Bounds(ends[0], ends[1]);
    // The bits of `corner` choose between the lower and upper end of each axis: 5 is the upper x,
    // lower y and upper z. All eight are needed, since a turned part can have its extremes at any
    // of them.
    for (int corner = 0; corner < 8; ++corner) {
      const Vec3 point = part->Object().ToWorld({ends[corner & 1].x, ends[corner >> 1 & 1].y, ends[corner >> 2].z});
      space = std::exchange(isFirst, false) ? Space{point, point}
                                            : Space{glm::min(space.min, point), glm::max(space.max, point)};
    }
  }
  return space;
}

Vec3 MapItems::ColourOf(int item) {
  const Family* const family = FamilyOf(NameOf(item));
  const Colour colour = family ? Colour::Hex(family->colour) : Colour();
  return {colour.r, colour.g, colour.b};
}

bool MapItems::TakesInk(int item) {
  const Family* const family = FamilyOf(NameOf(item));
  return family && family->takesInk;
}

int MapItems::GetPaintSize(int item) {
  constexpr int FirstTable = 129, LastTable = 135;
  return item < FirstTable || item > LastTable ? 0 : PaintUtil::SizeOfItem(NameOf(item), true);
}

Ref<SceneObject> MapItems::InstanceObject(const UGCData& record, const Ref<SceneObject>& parent) {
  const std::string name = NameOf(record.ugcItem);
  const Family* const family = FamilyOf(name);
  const UgcElement* const row = GameCache::ugcelements.Find(record.ugcItem);
  // A family goes before a monster. The two start points have names without a row, and so end up
  // with a template.
  const Ref<SceneObject> made = family && row         ? Build(*family, *row, parent)
                                : row && row->Monster ? MakeMonster(name, parent)
                                                      : GetGameObject(name, parent);
  if (!made) {
    LogError("        不存在预制品    :  {}", name);
    return {};
  }
  made->SetName(Format("UGCItem_{}_{}", name, record.dataID));
  made->SetPosition(record.ugcPosition);
  made->SetEulerDegrees(record.ugcEuler);
  // The scale comes on top of the measures in the row: a block 2 long at scale 3 covers 6.
  made->SetLocalScale(record.ugcScale);
  SetUp(record, *made);
  return made;
}
