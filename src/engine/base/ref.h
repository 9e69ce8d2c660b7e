// How game code holds what may go away: scene objects, components, anything pooled.
#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>

// Using an empty Ref throws this. The engine catches it where it called game code, logs it, and goes on.
class Missing : public std::runtime_error {
 public:
  explicit Missing(const char* what) : std::runtime_error(what) {}
};
[[noreturn]] void ThrowMissing(const char* what);

// One cell per tracked object. Its number changes when the object's life ends; cells are reused, never freed.
struct Life {
  uint32_t number = 1;
};

// Base of everything that a Ref can hold. Main thread only.
class Tracked {
 public:
  Tracked();
  Tracked(const Tracked&) : Tracked() {}
  Tracked& operator=(const Tracked&) { return *this; }
  virtual ~Tracked();

  // Every Ref handed out so far reads as empty from now on, and what was tied to this object ends. The object itself
  // may go on with a new life: a pool calls this when it takes one back.
  void EndLife();

 private:
  friend class LifeMark;
  template <class T>
  friend class Ref;
  Life* life;
};

// Remembers one life of an object without knowing its type. A default one never ends.
class LifeMark {
 public:
  LifeMark() = default;
  LifeMark(const Tracked& object) : life(object.life), number(object.life->number) {}
  bool Over() const { return life && life->number != number; }
  bool operator==(const LifeMark&) const = default;

 private:
  Life* life = nullptr;
  uint32_t number = 0;
};

template <class T>
class Ref {
 public:
  using Target = T;

  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : target(object) {
    if (object) mark = *object;
  }
  Ref(T& object) : target(&object), mark(object) {}
  template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
  Ref(const Ref<U>& other) : target(other.Get()) {
    if (target) mark = *target;
  }

  // The object, or null once it is gone. Keep the pointer no longer than the function that asked.
  T* Get() const { return target && !mark.Over() ? target : nullptr; }
  T* operator->() const { return Use(); }
  T& operator*() const { return *Use(); }
  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(std::nullptr_t) const { return !Get(); }

  // The same object as another type, or empty when it is none.
  template <class U>
  Ref<U> As() const {
    return dynamic_cast<U*>(Get());
  }

 private:
  T* Use() const {
    if (T* object = Get()) return object;
    ThrowMissing(__PRETTY_FUNCTION__);
  }

  T* target = nullptr;
  LifeMark mark;
};
