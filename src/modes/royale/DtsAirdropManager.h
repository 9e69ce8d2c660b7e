// Boxes that come down on parachutes, when and where the plan of a battle royale has them. The best things are in them,
// and everybody sees them fall. Once one has landed it is a box like any other.
#pragma once

#include <optional>

#include "engine/scene/component.h"

class DtsAirdropManager : public Component {
 public:
  static constexpr float Falls = 9;  // seconds
  // Where one is, by its place in the plan: from the moment it falls until somebody has emptied it.
  static std::optional<Vec3> PlaceOf(size_t drop);
  FIELDS()
  void OnFrame() override;

 private:
  Routine Fall(Vec3 place);
  size_t begun = 0;
};
