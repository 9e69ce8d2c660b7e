#include "engine/base/ref.h"

#include <deque>
#include <string_view>
#include <vector>

namespace {

// Cells keep their addresses and are never given back, so a mark may look at its cell at any time. The store itself
// outlives every static object.
struct Lives {
  std::deque<Life> cells;
  std::vector<Life*> free;
};
Lives& AllLives() {
  static Lives& lives = *new Lives;
  return lives;
}

Life* TakeLife() {
  Lives& lives = AllLives();
  if (lives.free.empty()) return &lives.cells.emplace_back();
  Life* life = lives.free.back();
  lives.free.pop_back();
  return life;
}

}  // namespace

Tracked::Tracked() : life(TakeLife()) {}

Tracked::~Tracked() {
  ++life->number;
  AllLives().free.push_back(life);
}

void Tracked::EndLife() { ++life->number; }

void ThrowMissing(const char* what) {
  // Of "T *Ref<Button>::Use() const [T = Button]" only the last name tells the reader something.
  const std::string_view text = what;
  const size_t start = text.rfind("T = ");
  std::string name(start == std::string_view::npos ? text : text.substr(start + 4));
  if (!name.empty() && name.back() == ']') name.pop_back();
  throw Missing(("used a missing " + name).c_str());
}
