/*
 * Replays the plan from its first step up to the asked moment and keeps nothing between calls.
 * Times in the plan are milliseconds: a shrink from 60000 to 90000 is half done at 75 seconds, so
 * a radius going from 1000 to 600 is then 800. RaceOf turns such a zone into places on a bar.
 */
#include "modes/royale/ZoneAt.h"

#include <algorithm>

namespace {

constexpr int Announced = 1, Shrinks = 2;

Circle Mix(const Circle& a, const Circle& b, float fraction) {
  return {Lerp(a.centre, b.centre, fraction), Lerp(a.radius, b.radius, fraction)};
}

}  // namespace

Zone ZoneAt(std::span<const DtsNarrowTime> plan, float seconds) {
  const double now = 1000.0 * static_cast<double>(seconds);
  Zone zone;
  for (const DtsNarrowTime& step : plan) {
    const auto begins = static_cast<double>(step.startTime), ends = static_cast<double>(step.endTime);
    const bool runs = now < ends;
    zone.before = zone.now;
    if (step.type == Announced) zone.next = {step.postion, static_cast<float>(step.range)};
    if (step.type == Shrinks) {
      ++zone.NarrowSafetyRangeNum;
      if (zone.next.radius < zone.now.radius)
        zone.now = Mix(zone.now, zone.next, runs ? static_cast<float>((now - begins) / (ends - begins)) : 1);
    }
    if (!runs) continue;
    zone.phase = step.type == Shrinks ? DTSNarrowType::开始缩圈 : DTSNarrowType::等待缩圈;
    zone.left = static_cast<float>((ends - now) / 1000);
    return zone;
  }
  zone.before = zone.now;
  return zone;
}

Zone::Race Zone::RaceOf(Vec3 point) const {
  constexpr float Way = 0.8f;
  if (!now.Holds(point)) return {1, 0};
  if (next.Holds(point)) return {0, 1};
  const float way = before.radius - next.radius;
  // With 1000 before and 600 next, a zone at 800 gives 0.4, and someone 700 from its centre stands
  // at 0.6. A way of zero gives 0 and is never divided by.
  const auto done = [&](float radius) { return way > 0 ? Clamp01((before.radius - radius) / way) * Way : 0; };
  return {done(now.radius), 1 - Way, done(glm::distance(point, now.centre))};
}
