// A runner on another client, as a bad network shows him.
#include "fight/fighter/Playout.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

namespace {

constexpr float Speed = 6, Radius = 5;

// He runs in a circle, ten states a second.
Vec3 At(double time) {
  const auto angle = static_cast<float>(time) * Speed / Radius;
  return Vec3(std::cos(angle), 0, std::sin(angle)) * Radius;
}

struct Watched {
  float largestStep = 0, farthestOff = 0;
  double delay = 0, guessed = 0;
};

// The server passes the last state on every 70 ms; packets take 100 ms, 20 more or less, and some get lost.
Watched Watch(int lost, double silence = 0) {
  std::mt19937 random(7);
  const auto chance = [&](int percent) { return static_cast<int>(random() % 100) < percent; };
  Playout playout;
  std::multimap<double, double> arrivals;
  for (double sent = 0; sent < 60; sent += 0.07) {
    const bool silent = sent > 30 && sent < 30 + silence;
    if (!chance(lost) && !silent) arrivals.emplace(sent + 0.08 + random() % 1000 * 4e-5, std::floor(sent * 10) / 10);
  }
  Watched watched;
  std::optional<Vec3> before;
  int frames = 0;
  constexpr double Frame = 1.0 / 30;
  for (double now = 0; now < 60; now += Frame) {
    for (; !arrivals.empty() && arrivals.begin()->first <= now; arrivals.erase(arrivals.begin())) {
      const double time = arrivals.begin()->second;
      playout.Take(time, {.place = At(time), .moveAngle = 0}, now);
    }
    const auto view = playout.Show(now, [](const FighterState&) {});
    if (!view || now < 5) continue;
    if (before) watched.largestStep = std::max(watched.largestStep, glm::distance(*before, view->place));
    before = view->place;
    watched.farthestOff = std::max(watched.farthestOff, glm::distance(view->place, At(playout.Shown())));
    watched.guessed += view->guessed;
    ++frames;
  }
  watched.delay = playout.Delay();
  watched.guessed /= frames;
  return watched;
}

TEST(PlayoutTest, RunsEvenlyOnABadNetwork) {
  const Watched watched = Watch(3);
  EXPECT_LT(watched.largestStep, 1.25f * Speed / 30);
  EXPECT_LT(watched.farthestOff, 0.1f);
  EXPECT_LT(watched.delay, 0.31);
  EXPECT_LT(watched.guessed, 0.1);
}

TEST(PlayoutTest, GoesOnAfterASilence) {
  const Watched watched = Watch(3, 0.4);
  EXPECT_LT(watched.largestStep, 0.5f);
  EXPECT_LT(watched.delay, 0.31) << "it comes near again";
}

}  // namespace
