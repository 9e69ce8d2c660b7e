/*
 * Keeps the records of a map under construction and their objects in the scene in step. Records,
 * objects and lines share the record's id as their key, and 0 stands for no record. Begin comes
 * first, as it sets the parent under which everything is made. Edits change the record and its
 * object together, while undo puts back an earlier list of records and rebuilds the whole scene
 * from it.
 */
#include "modes/usermaps/editor/EditedMap.h"

#include "engine/render/renderers.h"
#include "modes/usermaps/MapItems.h"

static const RegisterComponent<UGCItemController> registered;

namespace {

constexpr struct {
  int item, partner;
  Vec3 beside;
} Pairs[] = {{128, 136, {0, 2, 4}}, {126, 127, {0, 4, 0}}};  // a launcher and its target, a lock and its key

constexpr Vec3 Starts[] = {{-40, 0, 0}, {40, 0, 0}};

}  // namespace

// The missing starts are added before the map is marked as saved, so a newly begun map doesn't
// count as changed.
void EditedMap::Begin(Ref<SceneObject> parent, std::optional<UserMap> known) {
  ugcitemTotals = parent;
  if (known) map = std::move(*known);
  AddStarts();
  Saved();
  Show(UserMap(map));
}

// Only a side without a start gets one: the first at x = -40 turned to 90 degrees, the second at x
// = 40 turned to 270, the opposite way.
void EditedMap::AddStarts() {
  for (const int start : {UGCData::Relive1, UGCData::Relive2})
    if (std::ranges::none_of(map.things, [start](const UGCData& thing) { return thing.ugcItem == start; })) {
      const bool isFirst = start == UGCData::Relive1;
      map.things.push_back({map.NextId(), start, Starts[!isFirst], {0, isFirst ? 90.0f : 270.0f, 0}, Vec3(1), {}});
    }
}

void EditedMap::Show(const UserMap& other) {
  for (const auto* shown : {&objects, &lines})
    for (const auto& [id, object] : *shown)
      if (object) object->DestroyNow();
  objects.clear();
  lines.clear();
  map = other;
  for (const UGCData& thing : map.things) Show(thing);
  // Lines need a second pass: a record may name a partner further down the list, whose object must
  // stand before a line can reach it.
  for (const UGCData& thing : map.things) Link(thing.dataID);
}

void EditedMap::Remember() {
  constexpr size_t Steps = 40;
  // Remembering twice without a change between keeps one step, so an undo isn't spent on nothing.
  // Beyond 40 steps the oldest is dropped.
  if (!past.empty() && past.back() == map.things) return;
  past.push_back(map.things);
  if (past.size() > Steps) past.erase(past.begin());
}

// Steps equal to the present state are skipped, as when something was remembered but the edit then
// changed nothing. Only the things go back; the other settings of the map stay as they are now.
bool EditedMap::Undo() {
  while (!past.empty() && past.back() == map.things) past.pop_back();
  if (past.empty()) return false;
  UserMap last = map;
  last.things = std::move(past.back());
  past.pop_back();
  Show(last);
  return true;
}

void EditedMap::Link(int id) {
  constexpr float Thick = 0.16f, Above = 1.2f;
  const auto belongs = [id](const UGCData& thing) {
    // The given id may be at either end, so moving a target also redraws the lines of those that
    // point to it.
    return thing.TargetID() && (thing.dataID == id || thing.TargetID() == id);
  };
  for (const UGCData& thing : map.things) {
    const Ref<SceneObject> from = Object(thing.dataID), to = belongs(thing) ? Object(thing.TargetID()) : nullptr;
    if (!from || !to) continue;
    Ref<SceneObject>& line = lines[thing.dataID];
    if (!line) {
      line = SceneObject::Make("UgcItemLine", ugcitemTotals);
      MeshVisual& visual = *line->Add<MeshVisual>();
      visual.mesh = Mesh::Box(Vec3(1));
      visual.OwnMaterial().Set("_Color", Colour::Hex("#ffd04a"));
    }
    // One box is stretched from end to end, with its centre halfway and raised by 1.2. From (0, 0,
    // 0) to (0, 2, 4) the centre is (0, 2.2, 2) and the length about 4.47.
    const Vec3 way = to->Position() - from->Position();
    line->SetPosition(from->Position() + way * 0.5f + Up * Above);
    line->SetRotation(LookRotation(way));
    line->SetLocalScale({Thick, Thick, glm::length(way)});
  }
}

void EditedMap::Show(const UGCData& record) {
  const Ref<SceneObject> made = MapItems::InstanceObject(record, ugcitemTotals);
  if (!made) return;
  // This mark leads from an object that was hit back to its record. An item without an object is
  // not registered, which is how Put notices it.
  made->Add<UGCItemController>()->UGCID = record.dataID;
  objects[record.dataID] = made;
}

// The pointer goes into the list of records. Adding or removing a record can make it invalid, so
// it must not be kept across either.
UGCData* EditedMap::Find(int id) {
  const auto found = std::ranges::find(map.things, id, &UGCData::dataID);
  return found == map.things.end() ? nullptr : &*found;
}

Ref<SceneObject> EditedMap::Object(int id) const {
  const auto found = objects.find(id);
  return found == objects.end() ? nullptr : found->second;
}

int EditedMap::At(const Ref<SceneObject>& hit) {
  // The hit object may be a part of the thing, so the mark is looked for upwards from it.
  const Ref<UGCItemController> thing = hit ? hit->GetAbove<UGCItemController>() : nullptr;
  return thing ? thing->UGCID : 0;
}

int EditedMap::Put(int item, Vec3 place) {
  if (map.things.size() >= UserMap::MostRecords) return 0;
  UGCData record{
      .dataID = map.NextId(), .ugcItem = item, .ugcPosition = glm::clamp(place, -UserMap::Farthest, UserMap::Farthest)};
  record.ChooseFirst();
  // The object is made before the record is listed. An item that can't be built thus never enters
  // the map, and the caller gets 0.
  Show(record);
  if (!Object(record.dataID)) return 0;
  map.things.push_back(record);
  return record.dataID;
}

int EditedMap::Add(int item, Vec3 place) {
  const int id = Put(item, place);
  for (const auto& [first, second, beside] : Pairs) {
    if (!id || item != first) continue;
    // For item 128 at (10, 0, 0) the partner goes to (10, 2, 4), before limits. If the partner
    // can't be put, the first one stays alone.
    const int partner = Put(second, place + beside);
    if (!partner) continue;
    // The record is looked up only now, since putting the partner may have moved the whole list in
    // memory.
    Find(id)->Set(0, partner);
    Link(id);
  }
  return id;
}

// The object takes the limited position from the record, not the one asked for, so the two agree
// at the map's edge. A partner stays where it is, and only the line follows.
void EditedMap::Move(int id, Vec3 place) {
  UGCData* const record = Find(id);
  if (!record) return;
  record->ugcPosition = glm::clamp(place, -UserMap::Farthest, UserMap::Farthest);
  if (const Ref<SceneObject> shown = Object(id)) shown->SetPosition(record->ugcPosition);
  Link(id);
}

void EditedMap::Turn(int id, float degrees) {
  UGCData* const record = Find(id);
  if (!record) return;
  // 350 degrees and 20 more give 10. Turning back from 0 by 90 gives -90, as fmod keeps the sign.
  // Any tilt about the other axes is reset.
  record->ugcEuler = {0, std::fmod(record->ugcEuler.y + degrees, 360.0f), 0};
  if (const Ref<SceneObject> shown = Object(id)) shown->SetEulerDegrees(record->ugcEuler);
}

bool EditedMap::MayRemove(int id) {
  const UGCData* const record = Find(id);
  return record && record->ugcItem != UGCData::Relive1 && record->ugcItem != UGCData::Relive2;
}

// All ids are gathered first: the thing, the partner it names and whoever names it. They must be
// read while the records still stand, which is why those are erased last. An id gathered twice
// does nothing the second time, as its object and line have left their maps by then.
void EditedMap::Remove(int id) {
  if (!MayRemove(id)) return;
  std::vector<int> gone{id};
  if (const int partner = Find(id)->TargetID()) gone.push_back(partner);
  for (const UGCData& other : map.things)
    if (other.TargetID() == id) gone.push_back(other.dataID);
  for (const int one : gone) {
    if (const Ref<SceneObject> shown = Object(one)) shown->Destroy();
    objects.erase(one);
    if (const auto line = lines.extract(one); line && line.mapped()) line.mapped()->Destroy();
  }
  std::erase_if(map.things, [&](const UGCData& thing) { return std::ranges::count(gone, thing.dataID); });
}
