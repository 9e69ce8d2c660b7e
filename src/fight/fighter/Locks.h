// What a fighter may not do now. Each lock ends with its owner: a skill's move, a buff, a window.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "engine/base/ref.h"

class Locks {
 public:
  enum What : uint8_t { Act = 1, Move = 2, Stand = 3, Turn = 4, All = 7 };  // Act: skills, jumps, other forms
  void Add(const Tracked& owner, What what = All);                          // in place of what it locked before
  void Remove(const Tracked& owner);
  bool Has(What what) const;  // whoever holds it
  bool IsHeldBy(const Tracked& owner) const;

 private:
  std::vector<std::pair<LifeMark, What>> held;
};
