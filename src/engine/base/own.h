// Holds something that may be absent. Using an empty one throws Missing, which ends one callback and not the client.
#pragma once

#include <memory>
#include <utility>

#include "engine/base/ref.h"

template <class T>
class Own {
 public:
  Own() = default;
  Own(std::shared_ptr<T> object) : object(std::move(object)) {}
  template <class... Args>
  static Own Make(Args&&... args) {
    return Own(std::make_shared<T>(std::forward<Args>(args)...));
  }

  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!object) ThrowMissing(__PRETTY_FUNCTION__);
    return *object;
  }
  T* Get() const { return object.get(); }
  explicit operator bool() const { return object != nullptr; }
  void Reset() { object.reset(); }

 private:
  std::shared_ptr<T> object;
};
