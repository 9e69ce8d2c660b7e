// A runner on another client, as a bad network shows him.
#include "fight/link/Playout.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

namespace {

// At this speed a lap of about 31.4 takes some 5.2 seconds, so a minute holds more than eleven.
constexpr float Speed = 6, Radius = 5;

// He runs in a circle, ten states a second.
Vec3 At(double time) {
  const auto angle = static_cast<float>(time) * Speed / Radius;
  return Vec3(std::cos(angle), 0, std::sin(angle)) * Radius;
}

// Steps and distances are the worst of the measured frames, guessed is their average, and delay is
// the value at the very end.
struct Watched {
  float largestStep = 0, farthestOff = 0;
  double delay = 0, guessed = 0;
};

// The server passes the last state on every 70 ms; packets take 100 ms, 20 more or less, and some get lost. Now and
// then the client that watches takes `hitch` seconds for a frame.
Watched Watch(int rate, double hitch = 0, double silence = 0) {
  constexpr int Lost = 3;
  // A fixed seed: losses and delays are the same in each run, so a failure can be repeated.
  std::mt19937 random(7);
  const auto chance = [&](int percent) { return static_cast<int>(random() % 100) < percent; };
  Playout playout;
  std::multimap<double, double> arrivals;
  for (double sent = 0; sent < 60; sent += 0.07) {
    const bool silent = sent > 30 && sent < 30 + silence;
    // A state carries the last full tenth: what is sent at 0.28 tells of 0.2 and arrives between
    // 0.36 and 0.40. The one sent at 0.21 told of 0.2 as well, so the playout also gets repeated
    // states.
    if (!chance(Lost) && !silent) arrivals.emplace(sent + 0.08 + random() % 1000 * 4e-5, std::floor(sent * 10) / 10);
  }
  Watched watched;
  Vec3 before = At(0);
  int frames = 0;
  double now = 0;
  for (int frame = 0; now < 60; ++frame) {
    // A long frame comes at the very start and then every two seconds' worth of frames, at 30 a
    // second every sixtieth.
    now += frame % (2 * rate) == 0 && hitch > 0 ? hitch : 1.0 / rate;
    // Hands over what arrived during the frame before asking for a place, so a long frame brings
    // several states at once.
    for (; !arrivals.empty() && arrivals.begin()->first <= now; arrivals.erase(arrivals.begin())) {
      const double time = arrivals.begin()->second;
      playout.Take(time, {.Pos = At(time), .MoveAngle = 0}, now);
    }
    const auto view = playout.GetNextPosition(now, before, [](const UpProtocolItem&) {});
    if (!view) continue;
    const float step = glm::distance(std::exchange(before, view->place), view->place);
    // The first five seconds aren't measured, while the playout still finds its delay. The place
    // before is kept up to date all the same, or the first measured step would be huge.
    if (now < 5) continue;
    watched.largestStep = std::max(watched.largestStep, step);
    // Compares with where he was at the moment that is shown, not now, so the delay itself doesn't
    // count as an error.
    watched.farthestOff = std::max(watched.farthestOff, glm::distance(view->place, At(playout.Shown())));
    watched.guessed += view->guessed;
    ++frames;
  }
  watched.delay = playout.Delay();
  watched.guessed /= frames;
  return watched;
}

TEST(PlayoutTest, RunsEvenlyOnABadNetwork) {
  for (const int rate : {15, 30, 60}) {
    SCOPED_TRACE(rate);
    const Watched watched = Watch(rate);
    // An even step at 30 frames a second is 0.2, and 0.25 is allowed.
    EXPECT_LT(watched.largestStep, 1.25f * Speed / static_cast<float>(rate));
    EXPECT_LT(watched.farthestOff, 0.15f);
    EXPECT_LT(watched.delay, 0.36);
    EXPECT_LT(watched.guessed, 0.1);
  }
}

// In a hitch of one second he runs 6 units, yet no single step may exceed 0.7: the playout has to
// catch up over several frames.
TEST(PlayoutTest, HurriesAfterALongFrameAndDoesntJump) {
  for (const int rate : {17, 30, 60})
    for (const auto [hitch, step] : {std::pair(0.15, 0.5f), {0.3, 0.5f}, {1.0, 0.7f}}) {
      SCOPED_TRACE(testing::Message() << rate << ", " << hitch);
      EXPECT_LT(Watch(rate, hitch).largestStep, step);
    }
}

// On a busy machine one picture takes long, and the next one comes at once.
TEST(PlayoutTest, HurriesByLittleInAShortPicture) {
  constexpr float Run = 11, Allowed = 0.5f, Start = -280;
  Playout playout;
  Vec3 seen(Start, 0, 0);
  double now = 0;
  for (int frame = 0; frame < 600; ++frame) {
    // Long and short pictures alternate. The short one may move him by 11 * 0.02 + 0.5 = 0.72, so
    // he can't make up there for what the long one left.
    const double passed = frame % 2 ? 0.02 : 0.15;
    // Takes the tenths that fall into this picture: from 0.17 to 0.32 these are 0.2 and 0.3.
    for (double told = std::ceil(now * 10) / 10; told < now + passed; told += 0.1)
      playout.Take(told, {.Pos = Vec3(Start + Run * static_cast<float>(told), 0, 0), .MoveAngle = 0}, now + passed);
    now += passed;
    const Vec3 place = playout.GetNextPosition(now, seen, [](const UpProtocolItem&) {})->place;
    if (now > 5) EXPECT_LT(place.x - seen.x, Run * static_cast<float>(passed) + Allowed) << now;
    seen = place;
  }
  EXPECT_GT(seen.x, Start + Run * static_cast<float>(now - 1)) << "and stays near";
}

TEST(PlayoutTest, WhoIsCarriedUnseenIsThereAtOnce) {
  Playout playout;
  // Up to 0.8 he stands at 0, from 0.9 on at 40.
  for (double time = 0; time < 1; time += 0.1)
    playout.Take(time, {.Pos = Vec3(time < 0.85 ? 0.0f : 40.0f, 0, 0)}, time);
  const auto shown = [&](double now) {
    return playout.GetNextPosition(now, Vec3(0), [](const UpProtocolItem&) {})->place.x;
  };
  // The state at 40 has been taken but isn't shown yet, because the playout lags behind. After
  // Arrive it must show at once, without gliding there.
  EXPECT_EQ(shown(0.95), 0);
  playout.Arrive();
  EXPECT_EQ(shown(0.96), 40);
}

TEST(PlayoutTest, GoesOnAfterASilence) {
  const Watched watched = Watch(30, 0, 0.4);
  EXPECT_LT(watched.largestStep, 0.5f);
  // Looked at when the minute ends, about half of it after the silence.
  EXPECT_LT(watched.delay, 0.31) << "it comes near again";
}

// Another client runs him now, and sees him a little elsewhere.
TEST(PlayoutTest, GoesOverToWhereAnotherClientHasHim) {
  Playout playout;
  Vec3 seen(0);
  // The sender's clock may be far from the watcher's: the second run tells times 100 seconds
  // ahead. The place seen last carries over, so the first step after the change is measured too.
  const auto run = [&](double clock, float x, double from) {
    float largest = 0;
    for (double now = from; now < from + 2; now += 1.0 / 30) {
      playout.Take(clock + now, {.Pos = Vec3(x, 0, 0)}, now);
      const Vec3 place = playout.GetNextPosition(now, seen, [](const UpProtocolItem&) {})->place;
      largest = std::max(largest, glm::distance(std::exchange(seen, place), place));
    }
    return largest;
  };
  run(0, 0, 0);
  // He has to cover 2 units in steps below 0.3, so it takes at least seven frames.
  EXPECT_LT(run(100, 2, 2), 0.3f);
  EXPECT_NEAR(seen.x, 2, 0.05f);
}

}  // namespace
