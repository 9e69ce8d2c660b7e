/*
 * Keeps the tree of scene objects and decides when the hooks of their components run. Objects are
 * made or copied without any hook; UpdateActivity then works out what is active and calls
 * OnCreated, OnEnabled and OnDisabled. Running components stand in one list per kind of hook,
 * which the frame functions go through once StartPending has started them. Destruction has two
 * stages: DestroyNow runs the last hooks and ends the objects, while the memory stays until
 * FinishDestroying. Hooks may therefore create, disable or destroy anything while a pass is under
 * way.
 */
#include "engine/scene/world.h"

#include "engine/base/log.h"
#include "engine/ui/interface.h"
#include "engine/ui/rect.h"

namespace {

// Logs whatever a hook throws, so that one failing component does not stop the pass or leave an
// update half done.
template <class Call>
void CallHook(const Component& component, const char* hook, Call call) {
  try {
    call();
  } catch (...) {
    LogCaught(Format("{} of \"{}\"", hook, component.Name()));
  }
}

using Copies = std::unordered_map<const Tracked*, Tracked*>;

// References into the source become references into the copy; all others stay.
void Redirect(const Type& type, void* value, const Copies& copies) {
  switch (type.kind) {
    case Kind::Reference:
      if (auto found = copies.find(type.target(value)); found != copies.end()) type.point(value, found->second);
      break;
    case Kind::List: {
      const Kind element = type.element().kind;
      // Elements of other kinds can't hold a reference, so long lists of plain values are not
      // walked.
      if (element != Kind::Reference && element != Kind::List && element != Kind::Struct) break;
      for (size_t i = 0, count = type.count(value); i < count; ++i)
        Redirect(type.element(), type.item(value, i), copies);
      break;
    }
    case Kind::Struct:
      for (const Field& field : type.fields) Redirect(field.type(), static_cast<char*>(value) + field.offset, copies);
      break;
    default:
      break;
  }
}

}  // namespace

World& World::Get() {
  // Made at the first call, so static initialisers elsewhere can use it in whatever order they
  // run.
  static World world;
  return world;
}

SceneObject* World::MakeBare(std::string_view name, SceneObject* parent, bool inScene) {
  auto* object = new SceneObject;
  object->name = name;
  object->inScene = inScene;
  // An object with neither a parent nor a scene stays unattached, so it does not become a root.
  if (parent || inScene) object->Attach(parent);
  return object;
}

// Works in two rounds: the whole tree is made first and the fields are filled afterwards, since a
// field may refer to an object that comes later in the tree. The returned root is unattached and
// inactive; the caller attaches it and calls UpdateActivity.
SceneObject* World::CopyBare(const SceneObject& source) {
  Copies copies;
  std::vector<std::pair<const Component*, Component*>> made;
  auto copy = [&](auto& self, const SceneObject& from, SceneObject* parent) -> SceneObject* {
    auto* to = new SceneObject;
    to->name = from.name;
    to->tag = from.tag;
    to->layer = from.layer;
    to->activeSelf = from.activeSelf;
    to->inScene = true;
    to->localPosition = from.localPosition;
    to->localRotation = from.localRotation;
    to->localScale = from.localScale;
    copies[&from] = to;
    if (parent) to->Attach(parent);
    for (const Component* component : from.components) {
      if (!component->type->make) {
        LogWarning("a {} can't be copied", component->type->name);
        continue;
      }
      Component* added = component->type->make();
      added->object = to;
      added->type = component->type;
      added->enabled = component->enabled;
      to->components.push_back(added);
      if (from.rect == component) to->rect = static_cast<Rect*>(added);
      copies[component] = added;
      made.emplace_back(component, added);
    }
    for (const SceneObject* child : from.children)
      if (!child->ending) self(self, *child, to);
    return to;
  };
  SceneObject* root = copy(copy, source, nullptr);
  for (auto [from, to] : made) {
    if (!from->type->fields) continue;
    // Both are of the class that the list of fields belongs to, and Component is its first base.
    for (const Field& field : from->type->fields().fields) {
      const Type& type = field.type();
      // A field without `assign` keeps the value that the new component was made with.
      if (!type.assign) continue;
      void* value = reinterpret_cast<char*>(to) + field.offset;
      type.assign(value, reinterpret_cast<const char*>(from) + field.offset);
      Redirect(type, value, copies);
    }
  }
  // Only now, when the fields of all the copies are set, so that a component can look at the
  // others here.
  for (auto [from, to] : made) to->OnFieldsSet();
  return root;
}

// All flags change before the first hook runs, so hooks see the final state of the tree. Old
// components are disabled first; then every woken one gets OnCreated before one of them gets
// OnEnabled, so OnEnabled can count on its neighbours.
void World::UpdateActivity(const std::vector<SceneObject*>& changed) {
  std::vector<Component*> woken, stopped;
  auto walk = [&](auto& self, SceneObject& object) -> void {
    const bool active =
        object.inScene && object.activeSelf && !object.ended && (!object.parent || object.parent->active);
    // A child's state hangs on its parent's, so below an unchanged object there is nothing to do.
    if (active == object.active) return;
    object.active = active;
    if (object.rect) Interface::Changed();
    if (!active) object.activity.Close();
    auto& affected = active ? woken : stopped;
    affected.insert(affected.end(), object.components.begin(), object.components.end());
    for (SceneObject* child : object.children) self(self, *child);
  };
  for (SceneObject* object : changed) walk(walk, *object);
  for (Component* component : stopped) UpdateRunning(*component);
  // An earlier hook may have switched the object off again; its components are then created when
  // it next wakes.
  for (Component* component : woken)
    if (component->object->active) Create(*component);
  for (Component* component : woken) UpdateRunning(*component);
}

void World::Create(Component& component) {
  if (component.created || component.ended) return;
  // Set before the hook, so that a hook leading back here does not run it twice.
  component.created = true;
  CallHook(component, "OnCreated", [&] { component.OnCreated(); });
}

void World::UpdateRunning(Component& component) {
  // Since `created` is required, OnEnabled can't come before OnCreated. A disabled component on an
  // active object is created but does not run.
  const bool running = component.created && component.enabled && component.object->active && !component.ended;
  if (running == component.running) return;
  component.running = running;
  if (running) {
    Enlist(component);
    CallHook(component, "OnEnabled", [&] { component.OnEnabled(); });
  } else {
    Delist(component);
    CallHook(component, "OnDisabled", [&] { component.OnDisabled(); });
  }
}

void World::Enlist(Component& component) {
  if (!component.started) toStart.emplace_back(component);
  for (int list = 0; list < ListCount; ++list)
    if (component.type->hooks & (1 << list)) {
      // Remembers the index, so that Delist finds the entry without a search.
      component.places[list] = static_cast<uint32_t>(lists[list].size());
      lists[list].push_back(&component);
    }
  if (component.type->hooks & ComponentType::LateFrame) lateListSorted = false;
}

// Leaves a gap instead of erasing, because RunList may be going through the same list and its
// indices must hold. RunList closes the gaps afterwards.
void World::Delist(Component& component) {
  for (int list = 0; list < ListCount; ++list)
    if (component.type->hooks & (1 << list)) lists[list][component.places[list]] = nullptr;
}

void World::StartPending() {
  // Those that are added meanwhile are started as well.
  for (size_t i = 0; i < toStart.size(); ++i) {
    Component* component = toStart[i].Get();
    // One that stopped running is dropped here; Enlist queues it again when it next runs. One that
    // was switched off and on stands here twice, and `started` stops the second.
    if (!component || component->started || !component->running) continue;
    component->started = true;
    CallHook(*component, "OnStarted", [&] { component->OnStarted(); });
  }
  toStart.clear();
}

void World::RunList(int list, void (Component::*hook)(), const char* name) {
  std::vector<Component*>& members = lists[list];
  const size_t count = members.size();  // later ones wait for the next pass
  for (size_t i = 0; i < count; ++i)
    if (Component* component = members[i]; component && component->started)
      CallHook(*component, name, [&] { (component->*hook)(); });
  // Closes the gaps in order and corrects the indices: of A, null, C the last moves from 2 to 1,
  // and so does its place.
  size_t kept = 0;
  for (Component* component : members)
    if (component) {
      component->places[list] = static_cast<uint32_t>(kept);
      members[kept++] = component;
    }
  members.resize(kept);
}

void World::RunFrameHooks() { RunList(FrameList, &Component::OnFrame, "OnFrame"); }

void World::RunFixedHooks() { RunList(FixedList, &Component::OnFixedStep, "OnFixedStep"); }

void World::RunLateHooks() {
  if (!lateListSorted) {
    std::vector<Component*>& late = lists[LateList];
    // The comparison reads through both pointers, so the gaps must go first. Equal orders keep the
    // order in which they were enlisted.
    std::erase(late, nullptr);
    std::stable_sort(late.begin(), late.end(),
                     [](const Component* a, const Component* b) { return a->type->lateOrder < b->type->lateOrder; });
    for (uint32_t i = 0; i < late.size(); ++i) late[i]->places[LateList] = i;
    lateListSorted = true;
  }
  RunList(LateList, &Component::OnLateFrame, "OnLateFrame");
}

void World::RunApplicationHooks(void (Component::*hook)(), const char* name) { RunList(ApplicationList, hook, name); }

void World::DestroyLater(SceneObject& object) {
  // Until FinishDestroying the object goes on running; the flag keeps it from being queued twice.
  if (object.ending) return;
  object.ending = true;
  toDestroy.emplace_back(object);
}

void World::DestroyNow(SceneObject& object) {
  if (object.ended) return;
  std::vector<SceneObject*> tree;
  object.Walk([&](SceneObject& below) {
    tree.push_back(&below);
    return true;
  });
  // The whole tree is marked before a hook runs, so UpdateActivity sees it as inactive and each
  // running component gets OnDisabled before the first OnDestroyed.
  for (SceneObject* below : tree) below->ending = below->ended = true;
  UpdateActivity({&object});
  for (SceneObject* below : tree)
    for (Component* component : std::vector<Component*>(below->components)) DestroyNow(*component);
  // After the hooks, so that OnDestroyed still finds the object in its place in the tree.
  object.Detach();
  for (SceneObject* below : tree) below->EndLife();
  deadObjects.push_back(&object);
}

void World::DestroyNow(Component& component) {
  if (component.ended) return;
  component.ended = true;
  UpdateRunning(component);
  // One that never woke had no OnCreated, so it gets no OnDestroyed either.
  if (component.created) CallHook(component, "OnDestroyed", [&] { component.OnDestroyed(); });
  component.EndLife();
}

void World::Remove(Component& component) {
  std::erase(component.object->components, &component);
  DestroyNow(component);
  deadComponents.push_back(&component);
}

void World::FinishDestroying() {
  // By index, because OnDestroyed may queue more objects, which are then destroyed in this same
  // loop.
  for (size_t i = 0; i < toDestroy.size(); ++i)
    if (SceneObject* object = toDestroy[i].Get()) DestroyNow(*object);
  toDestroy.clear();
  // Destructors may end further objects, so the lists are taken first.
  for (SceneObject* object : std::exchange(deadObjects, {})) delete object;
  for (Component* component : std::exchange(deadComponents, {})) delete component;
}

// Kept objects go as well, and so do roots that hooks add meanwhile, as the loop asks until none
// is left.
void World::Clear() {
  while (!roots.empty()) DestroyNow(*roots.back());
  FinishDestroying();
}

void World::MarkRootsMoved() {
  for (SceneObject* root : roots) root->PlaceChanged();
  Interface::Changed();
}
