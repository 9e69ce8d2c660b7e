// Scenery that moves by the fight's clock, so that everybody sees it in the same place: ferries, trains, signs.
#pragma once

#include "engine/scene/component.h"

class AudioSource;

class ClockMover : public Component {
 public:
  Vec3 targetPos{0};        // the other end of its way, as seen from its parent
  float Duration = 25;      // seconds from end to end
  float rest = 0;           // seconds that it waits before each way
  bool startsOver = false;  // from its first end, in place of going back
  Vec3 mSpeed{0};           // degrees a second, about its own axes
  Vec3 deadly{0};           // half of the box that runs people over; zero: it harms nobody
  int Audio = 0;            // heard when it sets out
  FIELDS(targetPos, Duration, rest, startsOver, mSpeed, deadly, Audio)

  float ShareOfWay(float seconds) const;  // 0 at its first end, 1 at the other
  float UntilItGoes() const;              // seconds; 0 while it does
  void OnStarted() override;
  void OnFrame() override;

 private:
  bool Goes() const { return targetPos != startPos && Duration > 0; }
  void RunOver() const;
  Vec3 startPos{0}, startAngles{0};
  Ref<AudioSource> voice;
  int heard = -1;  // which of its ways
};

// What warns of a train: lamps take turns and a bell rings beside them, from a little before it comes until it is gone.
class CrossingSignal : public Component {
 public:
  Ref<ClockMover> train;
  std::vector<Ref<SceneObject>> Lamps;
  float ahead = 4;  // seconds
  int Audio = 0;
  FIELDS(train, Lamps, ahead, Audio)
  void OnFrame() override;

 private:
  Ref<AudioSource> bell;
  double rings = 0;  // when it does again
};

// Moving stairs: what is below it goes along the track, one behind the other, and begins anew at its end.
class EscalatorController : public Component {
 public:
  std::vector<Vec3> track;  // as seen from here
  float Speed = 2.5f;       // metres a second
  FIELDS(track, Speed)
  void OnStarted() override;
  void OnFrame() override;

 private:
  std::vector<float> far;  // along the track, at each of its points
};
