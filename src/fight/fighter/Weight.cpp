#include "fight/fighter/Weight.h"

#include <utility>

#include "engine/base/clock.h"

void Weight::Feel(Vec3 place, bool walks) {
  constexpr float Follows = 9, Put = 20;  // a second; metres a second: whoever is faster was put there
  constexpr double Steady = 0.3;          // seconds: pulls, pushes and short steps don't count
  const float frame = Time::Delta();
  speed = frame > 0 ? (place - std::exchange(stood, place)) / frame : Vec3(0);
  speed.y = 0;
  if (glm::length(speed) > Put) speed = pace = Vec3(0);
  pace += (speed - pace) * (1 - std::exp(-Follows * frame));
  if (std::exchange(walked, walks) != walks)
    since = Time::Now() - std::exchange(changed, Time::Now()) > Steady ? Time::Now() : -1;
}

Vec3 Weight::Lean() const {
  constexpr float Push = 1.7f, Runs = 0.5f;  // degrees for a metre a second
  return (speed - pace) * Push + pace * Runs;
}

std::optional<Vec3> Weight::Skid() {
  constexpr double Soon = 0.15;
  constexpr float Sudden = 4;  // metres a second
  if (Time::Now() - since > Soon || glm::length(speed - pace) < Sudden) return {};
  since = -1;
  return Normalise(glm::length(speed) > 1 ? -speed : pace);  // back at a start, ahead at a stop
}
