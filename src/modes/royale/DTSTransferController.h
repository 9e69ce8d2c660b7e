// A station on the islands. Whoever comes near chooses another part of them, and jumps there.
#pragma once

#include <optional>
#include <vector>

#include "engine/scene/component.h"

class DTSTransferController : public Component {
 public:
  static inline std::vector<Ref<DTSTransferController>> All;  // of the running fight, as the scene has them
  float EnterDistance = 6;                                    // metres
  FIELDS(EnterDistance)

  // For robots: the next pad, and where to land from there, inside the next zone.
  struct Trip {
    Vec3 pad, landing;
  };
  static std::optional<Trip> From(Vec3 place);

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  bool isEnter = false;  // he is near, and was asked
};
