// Particles and trails.
#pragma once

#include "engine/render/renderers.h"

// Its object's scale enlarges everything about it.
class Particles : public Visual {
 public:
  float duration = 1, rate = 10;  // seconds, particles a second
  int burst = 0;                  // at the start of each round
  bool looping = false, worldSpace = true;
  float lifetime = 0.5f, speed = 2, size = 0.3f, endSize = 0, spread = 30, gravity = 0;
  float drag = 0;                                             // share of the speed lost in a second
  float lifetimeVaries = 0, speedVaries = 0, sizeVaries = 0;  // fraction of the value
  float radius = 0;                                           // of the place where they start
  bool wet = false;                                           // drops of ink, with rim and shine
  bool smoke = false;                                         // puffs instead of drops
  bool ripples = false;                                       // rings that lie flat, as their object does
  float stretch = 0;                                          // seconds of its way that a drop is long: threads
  float largest = 0.14f;                                      // of its distance: no burst fills the screen
  int limit = 100;
  Colour startColour, endColour{1, 1, 1, 0};

  void SetStartColour(Colour colour);
  bool Alive() const;
  int Count() const;

  void OnEnabled() override;  // starts again
  void OnLateFrame() override;
  FIELDS_AFTER(Visual, duration, rate, burst, looping, worldSpace, lifetime, speed, size, endSize, spread, gravity,
               drag, lifetimeVaries, speedVaries, sizeVaries, radius, wet, smoke, ripples, stretch, largest, limit,
               startColour, endColour)

 private:
  friend class Gpu;
  struct Particle {
    Vec3 position, velocity;
    float age, lifetime, size;
  };
  void Emit(int count);
  std::vector<Particle> particles;
  float clock = 0, owed = 0;
  Vec3 lastPosition{0};
  bool begun = false;
};

class Trail : public Visual {
 public:
  float seconds = 0.5f, width = 0.2f, endWidth = 0, step = 0.1f;
  Colour startColour, endColour{1, 1, 1, 0};
  void Clear() { points.clear(); }
  void OnEnabled() override;
  void OnLateFrame() override;
  FIELDS_AFTER(Visual, seconds, width, endWidth, step, startColour, endColour)

 private:
  friend class Gpu;
  struct Point {
    Vec3 position;
    double time;
  };
  std::vector<Point> points;  // the last one is where the object is now
};
