/*
 * Keeps at most one lock for each owner, and drops the locks of ended owners whenever one is added
 * or removed.
 */
#include "fight/fighter/Locks.h"

#include <algorithm>

void Locks::Add(const Tracked& owner, What what) {
  Remove(owner);
  held.emplace_back(owner, what);
}

void Locks::Remove(const Tracked& owner) {
  std::erase_if(held, [&](const auto& lock) { return lock.first.Over() || lock.first == LifeMark(owner); });
}

bool Locks::Has(What what) const {
  // Kinds are bits: a Move lock (2) answers for Stand (3) too.
  return std::ranges::any_of(held, [what](const auto& lock) { return !lock.first.Over() && lock.second & what; });
}

bool Locks::IsHeldBy(const Tracked& owner) const {
  return std::ranges::count(held, LifeMark(owner), &std::pair<LifeMark, What>::first);
}
