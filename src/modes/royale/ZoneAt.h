// The safe zone of a battle royale. Its plan says where it is at every moment: whoever asks gets the same answer, and
// who comes late has missed nothing.
#pragma once

#include <span>

#include "data/DtsRows.h"
#include "data/GameDelegateMgr.h"

struct Circle {
  Vec3 centre{0};
  float radius = 0;  // metres
  bool Holds(Vec3 point) const { return glm::distance(point, centre) <= radius; }
  bool operator==(const Circle&) const = default;
};

struct Zone {
  static constexpr Circle Start{{0, 0, 0}, 1000};

  DTSNarrowType phase = DTSNarrowType::等待刷新毒圈;  // nothing is announced any more
  Circle before = Start;                              // as the phase found it
  Circle now = Start, next = Start;
  float left = 0;                // seconds of the phase
  int NarrowSafetyRangeNum = 0;  // begun so far

  // Whether somebody gets into the next circle in time, as parts of a bar from the edge of the zone to that circle,
  // which is its last fifth: what the poison has taken, what is safe, and where he stands. Once that is decided he
  // stands in the middle.
  struct Race {
    float poison = 0, safe = 1, place = 0.5f;
  };
  Race RaceOf(Vec3 point) const;
};

// `seconds` since the fight began, as the plan counts.
Zone ZoneAt(std::span<const DtsNarrowTime> plan, float seconds);
