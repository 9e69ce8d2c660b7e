// The one kind of object of a scene, for 3D and interface alike: a name, a place, children, components.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/maths.h"
#include "engine/base/ref.h"

class Component;
class Rect;
class Routine;
class Running;
struct ComponentType;

enum class Keep : uint8_t { Local, World };  // what stays the same when an object gets another parent

class SceneObject final : public Tracked {
 public:
  // An active object of the running scene, under `parent` or at its root. Below a template it becomes a part of that.
  static Ref<SceneObject> Make(std::string_view name, Ref<SceneObject> parent = {});
  // An object outside the scene, in which nothing runs: something to copy.
  static std::shared_ptr<SceneObject> MakeTemplate(std::string_view name);
  // Deep: inner references point into the copy, which keeps the template's local pose and active flags. It is named
  // "<template>(Clone)".
  static Ref<SceneObject> Copy(const SceneObject& source, Ref<SceneObject> parent = {});
  // Among the active objects of the scene, by exact name; empty when there is none.
  static Ref<SceneObject> FindActive(std::string_view name);
  // Also a path such as "Canvas/UIParent/...", inactive objects included.
  static Ref<SceneObject> FindPath(std::string_view path);

  const std::string& Name() const { return name; }
  void SetName(std::string_view name);
  const std::string& Tag() const { return tag; }
  void SetTag(std::string_view tag) { this->tag = tag; }
  int Layer() const { return layer; }
  void SetLayer(int layer);       // 0..31, this object only
  void SetLayerBelow(int layer);  // and everything below, inactive objects too

  bool ActiveSelf() const { return activeSelf; }
  bool Active() const { return active; }  // the own flag and all ancestors'
  void SetActive(bool active);

  // At the end of the frame, or `delay` seconds of game time later. Children go as well.
  void Destroy(float delay = 0);
  void DestroyNow();
  bool Ending() const { return ending; }  // gone by the next frame
  // Survives scene changes. Only for objects at the root.
  void KeepAcrossScenes();

  // Children
  Ref<SceneObject> Parent() const;
  Ref<SceneObject> Root() const;
  void SetParent(Ref<SceneObject> parent, Keep keep = Keep::World);
  size_t ChildCount() const { return children.size(); }
  Ref<SceneObject> Child(size_t index) const;
  const std::vector<SceneObject*>& Children() const { return children; }  // for a loop that changes none
  int Index() const;                                                      // among its siblings
  void SetIndex(int index);
  void DestroyChildren();  // they are detached at once
  bool IsBelow(const SceneObject& ancestor) const;
  // Counts up whenever something below came, went or got another name.
  uint32_t TreeVersion() const { return treeVersion; }
  // "A/B/C": direct names, inactive ones too; empty when there is none.
  Ref<SceneObject> Find(std::string_view path) const;
  // Depth first, this one first; `visit` returns false to leave out what is below.
  void Walk(const std::function<bool(SceneObject&)>& visit, bool inactiveToo = true) const;

  // Components: by class or base class. Below and above include this object.
  template <class T>
  Ref<T> Add();
  template <class T>
  Ref<T> GetOrAdd();
  template <class T>
  Ref<T> Get() const;
  template <class T>
  Ref<T> GetBelow(bool inactiveToo = true) const;
  template <class T>
  Ref<T> GetAbove() const;
  template <class T>
  std::vector<Ref<T>> AllBelow(bool inactiveToo = true) const;
  Component* AddComponent(const ComponentType& type);
  void Remove(Component& component);  // ends at the end of the frame, is found no more at once
  const std::vector<Component*>& Components() const { return components; }

  // Place. Euler angles in degrees, applied z, then x, then y.
  Vec3 LocalPosition() const;
  Quat LocalRotation() const { return localRotation; }
  Vec3 LocalScale() const { return localScale; }
  Vec3 LocalEuler() const { return EulerAngles(localRotation); }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Euler(degrees)); }
  void SetLocalScale(Vec3 scale);
  void SetLocalScale(float scale) { SetLocalScale(Vec3(scale)); }
  Vec3 Position() const;
  Quat Rotation() const;
  Vec3 Scale() const;  // of the whole chain
  Vec3 EulerDegrees() const { return EulerAngles(Rotation()); }
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetEulerDegrees(Vec3 degrees) { SetRotation(Euler(degrees)); }
  void Place(Vec3 position, Quat rotation) { SetPosition(position), SetRotation(rotation); }
  Vec3 ForwardAxis() const { return Rotation() * Forward; }
  Vec3 RightAxis() const { return Rotation() * Right; }
  Vec3 UpAxis() const { return Rotation() * Up; }
  void LookAt(Vec3 point, Vec3 up = Up);  // unchanged when the point is its own place
  void Turn(float degrees, Vec3 worldAxis = Up);
  Vec3 ToWorld(Vec3 localPoint) const;
  Vec3 ToLocal(Vec3 worldPoint) const;
  Vec3 DirectionToWorld(Vec3 localDirection) const { return Rotation() * localDirection; }
  Vec3 DirectionToLocal(Vec3 worldDirection) const { return glm::inverse(Rotation()) * worldDirection; }
  const Mat4& LocalToWorld() const;
  // Counts up whenever this object's place in the world changed.
  uint32_t PlaceVersion() const;

  // The rectangle of an interface node, or null.
  Rect* GetRect() const { return rect; }

  ~SceneObject() override;

 private:
  friend class Component;
  friend class PhysicsWorld;
  friend class Rect;
  friend class Scenes;
  friend struct World;
  friend Running StartRoutine(Component& host, Routine routine);
  SceneObject() = default;
  void Attach(SceneObject* parent);
  void Detach();
  void PlaceChanged();
  void TreeChanged();
  void UpdatePlace() const;
  std::vector<SceneObject*>& Siblings();

  std::string name, tag;
  SceneObject* parent = nullptr;
  std::vector<SceneObject*> children;
  std::vector<Component*> components;
  Rect* rect = nullptr;
  Vec3 localPosition{0};
  Quat localRotation{1, 0, 0, 0};
  Vec3 localScale{1};
  mutable Mat4 world{1};
  mutable Quat worldRotation{1, 0, 0, 0};
  mutable uint32_t placeVersion = 0;
  uint32_t treeVersion = 0;
  mutable bool placeStale = true;  // then those of everything below are stale too
  uint8_t layer = 0;
  enum class Solid : uint8_t { No, Still, Moved } solid = Solid::No;  // has colliders, which follow it
  bool activeSelf = true, active = false;
  bool inScene = false;
  bool kept = false, ending = false, ended = false;
  Scope activity;  // closes at each deactivation, and ends the routines
};
