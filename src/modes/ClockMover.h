// Scenery that moves by the fight's clock, so that everybody sees it in the same place: ferries, trains, signs.
#pragma once

#include "engine/scene/component.h"

class ClockMover : public Component {
 public:
  Vec3 targetPos{0};     // the other end of its way, as seen from its parent
  float Duration = 25;   // seconds from end to end
  bool startsOver = false;  // from its first end, in place of going back
  Vec3 mSpeed{0};        // degrees a second, about its own axes
  Vec3 deadly{0};        // half of the box that runs people over; zero: it harms nobody
  FIELDS(targetPos, Duration, startsOver, mSpeed, deadly)
  void OnStarted() override;
  void OnFrame() override;

 private:
  void RunOver() const;
  Vec3 startPos{0}, startAngles{0};
};
