// Events with ordered handlers, and Scope, which ends what was tied to it.
#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/guard.h"
#include "engine/base/ref.h"

// Owns subscriptions, tweens, timers, routines, pending loads and replies: all of them take an owner, and none runs
// after the owner's end. A component is an owner by itself; a Scope is one for everything else, or for a shorter time.
class Scope : public Tracked {
 public:
  // Ends everything that was tied to this scope. It can be used again afterwards.
  void Close() { EndLife(); }
};

// Handlers run in the order of subscription, over a snapshot: one that is removed meanwhile is still called, one whose
// owner is gone never is. An exception ends only the handler that threw it.
template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;

  // Calls `handler` until `owner` is gone.
  void Add(const Tracked& owner, Handler handler) { Append({owner, nullptr, {}, std::move(handler)}); }

  // The form for handlers that come and go: the last equal pair of object and method is removed again.
  template <class T>
  void Add(T* object, void (T::*method)(Args...)) {
    Append({*object, object, Key(method), [object, method](Args... args) { (object->*method)(args...); }});
  }
  template <class T>
  void Remove(T* object, void (T::*method)(Args...)) {
    RemoveLast([&](const Entry& entry) { return entry.object == object && entry.method == Key(method); });
  }
  // Removes every handler of this owner.
  void Remove(const Tracked& owner) {
    auto next = std::make_shared<List>();
    if (entries)
      for (const Entry& entry : *entries)
        if (entry.owner != LifeMark(owner)) next->push_back(entry);
    entries = std::move(next);
  }

  void Raise(Args... args) const {
    const std::shared_ptr<const List> snapshot = entries;
    if (!snapshot) return;
    for (const Entry& entry : *snapshot)
      if (!entry.owner.Over()) Guarded("event", [&] { entry.handler(args...); });
  }
  void operator()(Args... args) const { Raise(args...); }

  bool Empty() const {
    if (entries)
      for (const Entry& entry : *entries)
        if (!entry.owner.Over()) return false;
    return true;
  }
  void Clear() { entries = nullptr; }

 private:
  using MethodKey = std::array<char, 2 * sizeof(void*)>;
  struct Entry {
    LifeMark owner;
    void* object;
    MethodKey method;
    Handler handler;
  };
  using List = std::vector<Entry>;

  template <class Method>
  static MethodKey Key(Method method) {
    MethodKey key{};
    static_assert(sizeof(method) <= sizeof(key));
    std::memcpy(key.data(), &method, sizeof(method));
    return key;
  }
  void Append(Entry added) {
    auto next = std::make_shared<List>();
    if (entries)
      for (const Entry& entry : *entries)
        if (!entry.owner.Over()) next->push_back(entry);
    next->push_back(std::move(added));
    entries = std::move(next);
  }
  template <class Test>
  void RemoveLast(Test test) {
    if (!entries) return;
    auto next = std::make_shared<List>(*entries);
    for (size_t i = next->size(); i-- > 0;)
      if (test((*next)[i])) {
        next->erase(next->begin() + static_cast<std::ptrdiff_t>(i));
        break;
      }
    entries = std::move(next);
  }

  std::shared_ptr<const List> entries;
};
