// One object for the whole run, made when it is first asked for.
#pragma once

#include <memory>

template <class T>
class Singleton {
 public:
  static T& Instance() {
    if (!instance) instance = std::make_unique<T>();
    return *instance;
  }

 private:
  static inline std::unique_ptr<T> instance;
};
