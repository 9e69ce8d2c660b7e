// What gives a scene object its behaviour. Everything of the game that lives in a scene is a component.
#pragma once

#include <string_view>

#include "engine/base/fields.h"
#include "engine/base/text.h"
#include "engine/scene/object.h"
#include "engine/scene/routine.h"

struct ComponentType;
struct Contact;

// Hooks are overridden as needed; only overridden ones cost anything. Code that adds a component stores its arguments
// between OnCreated, which runs inside Add, and OnStarted, which runs before the first frame.
class Component : public Tracked {
 public:
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}  // after all OnFrame, routines and the animation
  virtual void OnFixedStep() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}  // once, also when the scene ends
  virtual void OnContactBegan(const Contact&) {}
  virtual void OnContactStays(const Contact&) {}
  virtual void OnContactEnded(const Contact&) {}
  virtual void OnPaused() {}  // the application went to the background
  virtual void OnResumed() {}
  virtual void OnQuit() {}
  // Values were set from a template, a copy or a script: caches made from them are stale.
  virtual void OnFieldsSet() {}

  SceneObject& Object() const { return *object; }
  const ComponentType& Type() const { return *type; }
  bool Enabled() const { return enabled; }
  // Stops only the frame, late and fixed hooks; calls, routines and hits go on.
  void SetEnabled(bool enabled);
  bool ActiveAndEnabled() const { return enabled && object->Active(); }

  // Shorthands for what nearly every component does.
  const std::string& Name() const { return object->Name(); }
  Vec3 Position() const { return object->Position(); }
  Running Run(Routine routine) { return StartRoutine(*this, std::move(routine)); }
  Running After(double seconds, std::function<void()> call) { return ::After(*this, seconds, std::move(call)); }
  template <class T>
  Ref<T> Get() const {
    return object->Get<T>();
  }

 private:
  friend class SceneObject;
  friend struct World;
  SceneObject* object = nullptr;
  const ComponentType* type = nullptr;
  bool enabled = true;
  bool created = false, started = false;  // the hooks that run once have run
  bool running = false;                   // between OnEnabled and OnDisabled
  bool ended = false;
  uint32_t places[4] = {};  // in the world's hook lists
};

// What the engine knows of a component class.
struct ComponentType {
  enum Hooks : uint8_t { Frame = 1, LateFrame = 2, Fixed = 4, Application = 8, Contacts = 16 };
  std::string_view name;
  uint8_t hooks = 0;
  int lateOrder = 0;            // lower runs first; a class sets it by `static constexpr int LateOrder`
  bool addedWhenBound = false;  // a template adds it to the node that is bound to a member of this class
  // Members of a view that a template may leave out, between blanks:
  //   static constexpr std::string_view OptionalFields = " mIcon mHint ";
  std::string_view optionalFields;
  Component* (*make)() = nullptr;
  mutable uint8_t roles = 0;    // what the interface makes of it; 0: not asked yet
  TypeGetter fields = nullptr;  // null without FIELDS: copies then start from the class's defaults
};

template <class T>
const ComponentType& ComponentTypeOf() {
  // A hook is overridden when its address has another class than Component.
#define OVERRIDES(hook) !std::is_same_v<decltype(&T::hook), decltype(&Component::hook)>
  static const ComponentType type = [] {
    ComponentType made;
    made.name = TypeName<T>();
    if (OVERRIDES(OnFrame)) made.hooks |= ComponentType::Frame;
    if (OVERRIDES(OnLateFrame)) made.hooks |= ComponentType::LateFrame;
    if (OVERRIDES(OnFixedStep)) made.hooks |= ComponentType::Fixed;
    if (OVERRIDES(OnContactBegan) || OVERRIDES(OnContactStays) || OVERRIDES(OnContactEnded))
      made.hooks |= ComponentType::Contacts;
    if (OVERRIDES(OnPaused) || OVERRIDES(OnResumed) || OVERRIDES(OnQuit)) made.hooks |= ComponentType::Application;
    if constexpr (std::is_default_constructible_v<T>) made.make = []() -> Component* { return new T; };
    if constexpr (HasFields<T>) made.fields = &TypeOf<T>;
    if constexpr (requires { T::LateOrder; }) made.lateOrder = T::LateOrder;
    if constexpr (requires { T::AddedWhenBound; }) made.addedWhenBound = T::AddedWhenBound;
    if constexpr (requires { T::OptionalFields; }) made.optionalFields = T::OptionalFields;
    return made;
  }();
#undef OVERRIDES
  return type;
}

// Makes a component known by name to templates, scenes and scripts. One line in its .cpp:
//   static const RegisterComponent<BuyView> registered;
void AddComponentType(const ComponentType& type);
const ComponentType* FindComponentType(std::string_view name);
template <class T>
struct RegisterComponent {
  RegisterComponent() { AddComponentType(ComponentTypeOf<T>()); }
};

template <class T>
Ref<T> SceneObject::Add() {
  return static_cast<T*>(AddComponent(ComponentTypeOf<T>()));
}
template <class T>
Ref<T> SceneObject::GetOrAdd() {
  if (Ref<T> found = Get<T>()) return found;
  return Add<T>();
}
template <class T>
Ref<T> SceneObject::Get() const {
  for (Component* component : Components())
    if (T* found = dynamic_cast<T*>(component)) return found;
  return {};
}
template <class T>
Ref<T> SceneObject::GetBelow(bool inactiveToo) const {
  Ref<T> found;
  Walk(
      [&](SceneObject& object) {
        if (!found) found = object.Get<T>();
        return !found;
      },
      inactiveToo);
  return found;
}
template <class T>
Ref<T> SceneObject::GetAbove() const {
  for (const SceneObject* object = this; object; object = object->Parent().Get())
    if (Ref<T> found = object->Get<T>()) return found;
  return {};
}
template <class T>
std::vector<Ref<T>> SceneObject::AllBelow(bool inactiveToo) const {
  std::vector<Ref<T>> found;
  Walk(
      [&](SceneObject& object) {
        for (Component* component : object.Components())
          if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
        return true;
      },
      inactiveToo);
  return found;
}

TYPE_ELSEWHERE(SceneObject)
