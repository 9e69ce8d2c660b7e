/*
 * Builds, moves and ends the objects of the scene tree, and finds them by name or path. A change
 * of parent goes through Detach and Attach, which edit the list of siblings, raise the tree
 * versions above and mark the places below as stale. World matrices are computed only when
 * somebody reads them. Activity and the running of components are left to World, which has to be
 * told after a change of flag or parent.
 */
#include "engine/scene/object.h"

#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "engine/scene/component.h"
#include "engine/scene/world.h"
#include "engine/ui/interface.h"
#include "engine/ui/rect.h"

// Without a parent the object joins the scene's roots; with one it is in the scene only if the
// parent is, so what is made below a template stays outside.
Ref<SceneObject> SceneObject::Make(std::string_view name, Ref<SceneObject> parent) {
  SceneObject* object = World::MakeBare(name, parent.Get(), !parent || parent->inScene);
  World::Get().UpdateActivity({object});
  return object;
}

std::shared_ptr<SceneObject> SceneObject::MakeTemplate(std::string_view name) {
  return std::shared_ptr<SceneObject>(World::MakeBare(name, nullptr, false));
}

Ref<SceneObject> SceneObject::Copy(const SceneObject& source, Ref<SceneObject> parent) {
  SceneObject* copy = World::CopyBare(source);
  copy->name += "(Clone)";
  copy->Attach(parent.Get());
  World::Get().UpdateActivity({copy});
  return copy;
}

// Depth first: with active roots A and X, where A has an active child X, the child is found. An
// inactive object hides everything below it.
Ref<SceneObject> SceneObject::FindActive(std::string_view name) {
  SceneObject* found = nullptr;
  auto search = [&](auto& self, const std::vector<SceneObject*>& objects) -> void {
    for (SceneObject* object : objects) {
      if (found) return;
      if (!object->active) continue;
      if (object->name == name) {
        found = object;
        return;
      }
      self(self, object->children);
    }
  };
  search(search, World::Get().roots);
  return found;
}

Ref<SceneObject> SceneObject::FindPath(std::string_view path) {
  const size_t slash = path.find('/');
  for (SceneObject* root : World::Get().roots)
    if (root->name == path.substr(0, slash)) {
      if (slash == std::string_view::npos) return root;
      // Roots can share a name: when the rest of the path fails below one, the next is tried.
      if (Ref<SceneObject> found = root->Find(path.substr(slash + 1))) return found;
    }
  return {};
}

// Doesn't take the object out of its parent's children or the roots; that has to happen before the
// delete.
SceneObject::~SceneObject() {
  for (SceneObject* child : children) {
    child->parent = nullptr;
    delete child;
  }
  for (Component* component : components) delete component;
}

void SceneObject::SetName(std::string_view name) {
  this->name = name;
  TreeChanged();
}

void SceneObject::SetLayer(int layer) { this->layer = static_cast<uint8_t>(std::clamp(layer, 0, 31)); }

void SceneObject::SetLayerBelow(int layer) {
  Walk([&](SceneObject& object) {
    object.SetLayer(layer);
    return true;
  });
}

void SceneObject::SetActive(bool active) {
  if (activeSelf == active) return;
  activeSelf = active;
  World::Get().UpdateActivity({this});
}

void SceneObject::Destroy(float delay) {
  if (delay > 0) {
    After(*this, delay, [this] { Destroy(); });
  } else {
    World::Get().DestroyLater(*this);
  }
}

void SceneObject::DestroyNow() { World::Get().DestroyNow(*this); }

void SceneObject::KeepAcrossScenes() {
  if (parent) LogWarning("\"{}\" is not at the root and can't be kept across scenes", name);
  kept = !parent;
}

// Family

Ref<SceneObject> SceneObject::Parent() const { return parent; }

Ref<SceneObject> SceneObject::Root() const {
  const SceneObject* object = this;
  while (object->parent) object = object->parent;
  return const_cast<SceneObject*>(object);
}

// An object outside the scene without a parent is in no list, though this gives the roots for it.
// Attach and Detach check for that first.
std::vector<SceneObject*>& SceneObject::Siblings() { return parent ? parent->children : World::Get().roots; }

void SceneObject::Attach(SceneObject* newParent) {
  parent = newParent;
  if (parent || inScene) Siblings().push_back(this);
  PlaceChanged();
  TreeChanged();
  if (rect) Interface::Changed();
}

void SceneObject::TreeChanged() {
  for (SceneObject* above = parent; above; above = above->parent) ++above->treeVersion;
}

void SceneObject::Detach() {
  // Comes first, while there is still a parent to climb from.
  TreeChanged();
  if (parent || inScene) std::erase(Siblings(), this);
  if (rect) Interface::Changed();
  parent = nullptr;
}

void SceneObject::SetParent(Ref<SceneObject> newParent, Keep keep) {
  if (ended || newParent.Get() == parent) return;  // who goes, goes with what is above
  if (newParent && newParent->IsBelow(*this)) {
    LogWarning("\"{}\" can't be put below itself", name);
    return;
  }
  // Read before the move: afterwards the same local values would give a place under the new
  // parent.
  const Vec3 position = Position(), scale = Scale();
  const Quat rotation = Rotation();
  Detach();
  Attach(newParent.Get());
  if (keep == Keep::World) {
    const Vec3 above = parent ? parent->Scale() : Vec3(1);
    // A world scale of 2 below a parent's 4 becomes 0.5. Where the parent's is 0, the world scale
    // is taken as it is. Attach has already marked the place as stale, so the field is set
    // directly.
    for (int i = 0; i < 3; ++i) localScale[i] = above[i] != 0 ? scale[i] / above[i] : scale[i];
    SetRotation(rotation);
    SetPosition(position);
  }
  World::Get().UpdateActivity({this});
}

Ref<SceneObject> SceneObject::Child(size_t index) const { return index < children.size() ? children[index] : nullptr; }

int SceneObject::Index() const {
  const auto& siblings = const_cast<SceneObject*>(this)->Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetIndex(int index) {
  std::vector<SceneObject*>& siblings = Siblings();
  std::erase(siblings, this);
  // Clamped after the object is taken out: of 4 siblings 3 remain, so an index of 10 puts it at 3,
  // the end.
  siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
  Interface::Changed();
}

void SceneObject::DestroyChildren() {
  // Over a copy, since Detach takes each child out of the list.
  for (SceneObject* child : std::vector<SceneObject*>(children)) {
    child->Detach();
    child->Attach(nullptr);
    child->SetActive(false);
    child->Destroy();
  }
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
  for (const SceneObject* object = this; object; object = object->parent)
    if (object == &ancestor) return true;
  return false;
}

Ref<SceneObject> SceneObject::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  // The first child of that name decides; when the rest isn't below it, later namesakes aren't
  // tried.
  for (SceneObject* child : children)
    if (child->name == first) return slash == std::string_view::npos ? child : child->Find(path.substr(slash + 1));
  return {};
}

void SceneObject::Walk(const std::function<bool(SceneObject&)>& visit, bool inactiveToo) const {
  if (!inactiveToo && !active) return;
  if (!visit(const_cast<SceneObject&>(*this))) return;
  // The list itself is looped over, so `visit` must not add, remove or reorder the siblings of
  // what it visits.
  for (SceneObject* child : children) child->Walk(visit, inactiveToo);
}

// Components

Component* SceneObject::AddComponent(const ComponentType& type) {
  Component* component = type.make();
  component->object = this;
  component->type = &type;
  components.push_back(component);
  if (Rect* added = dynamic_cast<Rect*>(component)) rect = added;
  if (active) {
    World::Get().Create(*component);
    World::Get().UpdateRunning(*component);
  }
  return component;
}

void SceneObject::Remove(Component& component) { World::Get().Remove(component); }

void Component::SetEnabled(bool enabled) {
  if (this->enabled == enabled) return;
  this->enabled = enabled;
  World::Get().UpdateRunning(*this);
}

static std::map<std::string_view, const ComponentType*>& ComponentTypes() {
  // Made on first use, so static objects of other files can register in whatever order the files
  // are initialised. Registered types must stay alive.
  static std::map<std::string_view, const ComponentType*> types;
  return types;
}

void AddComponentType(const ComponentType& type) { ComponentTypes()[type.name] = &type; }

const ComponentType* FindComponentType(std::string_view name) {
  const auto found = ComponentTypes().find(name);
  return found != ComponentTypes().end() ? found->second : nullptr;
}

// Place

void SceneObject::PlaceChanged() {
  // A stale object has nothing but stale ones below, so the walk can end here, and many moves
  // without a read between them cost one walk. UpdatePlace keeps this true by refreshing parents
  // first.
  if (placeStale) return;
  placeStale = true;
  if (rect) Interface::Changed();
  if (solid == Solid::Still) Physics::Moved(*this);
  for (SceneObject* child : children) child->PlaceChanged();
}

void SceneObject::UpdatePlace() const {
  if (!placeStale) return;
  if (parent) parent->UpdatePlace();
  Mat4 local = glm::mat4_cast(localRotation);
  // Scaling the columns of the rotation applies the scale before it: with a scale of (2, 1, 1)
  // only the x column doubles.
  for (int i = 0; i < 3; ++i) local[i] *= localScale[i];
  local[3] = Vec4(LocalPosition(), 1);
  world = parent ? parent->world * local : local;
  // Kept beside the matrix, whose columns also carry the scale.
  worldRotation = parent ? parent->worldRotation * localRotation : localRotation;
  placeStale = false;
  // Counts refreshes: five moves between two reads add 1.
  ++placeVersion;
}

Vec3 SceneObject::LocalPosition() const { return rect ? Vec3(rect->PlaceInParent(), localPosition.z) : localPosition; }

void SceneObject::SetLocalPosition(Vec3 position) {
  // Against the method and not the field, since for a rectangle x and y come from `rect`.
  if (LocalPosition() == position) return;
  localPosition = position;
  if (rect) rect->SetPlaceInParent(Vec2(position));
  PlaceChanged();
}

void SceneObject::SetLocalRotation(Quat rotation) {
  if (localRotation == rotation) return;
  localRotation = rotation;
  PlaceChanged();
}

void SceneObject::SetLocalScale(Vec3 scale) {
  if (localScale == scale) return;
  localScale = scale;
  PlaceChanged();
}

const Mat4& SceneObject::LocalToWorld() const {
  UpdatePlace();
  return world;
}

uint32_t SceneObject::PlaceVersion() const {
  UpdatePlace();
  return placeVersion;
}

Vec3 SceneObject::Position() const { return Vec3(LocalToWorld()[3]); }

Quat SceneObject::Rotation() const {
  UpdatePlace();
  return worldRotation;
}

Vec3 SceneObject::Scale() const {
  Vec3 scale = localScale;
  for (const SceneObject* above = parent; above; above = above->parent) scale *= above->localScale;
  return scale;
}

void SceneObject::SetPosition(Vec3 position) { SetLocalPosition(parent ? parent->ToLocal(position) : position); }

void SceneObject::SetRotation(Quat rotation) {
  SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation);
}

void SceneObject::LookAt(Vec3 point, Vec3 up) {
  const Vec3 direction = Normalise(point - Position());
  if (direction != Vec3(0)) SetRotation(LookRotation(direction, up));
}

// The turn stands on the left, so the axis is one of the world; on the right it would be the
// object's own.
void SceneObject::Turn(float degrees, Vec3 worldAxis) { SetRotation(AngleAxis(degrees, worldAxis) * Rotation()); }

Vec3 SceneObject::ToWorld(Vec3 localPoint) const { return Vec3(LocalToWorld() * Vec4(localPoint, 1)); }

Vec3 SceneObject::ToLocal(Vec3 worldPoint) const {
  const Mat4& matrix = LocalToWorld();
  // Scaled to nothing: there is no way back.
  if (glm::determinant(glm::mat3(matrix)) == 0) return Vec3(0);
  return Vec3(glm::inverse(matrix) * Vec4(worldPoint, 1));
}

TYPE_HERE(SceneObject)
