/*
 * Gives a figure a life of its own: it strolls, stands about, rests on benches and comes when
 * called. All of this runs as one routine held in life, and whoever wants something else of the
 * figure stops that first. OnFrame only matches the animation to what the agent does.
 */
#include "lobby/city/ZhuchengRobot.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/nav/nav.h"
#include "engine/render/renderers.h"

void ZhuchengRobot::OnCreated() {
  PAgent = Object().Add<NavAgent>();
  PAgent->speed = 1.5f;
  PAgent->turningSpeed = 300;
}

void ZhuchengRobot::OnStarted() { BeginToLive(); }

void ZhuchengRobot::BeginToLive() {
  life.Stop();
  life = Run(Live());
}

void ZhuchengRobot::EndToLive() {
  // The routine goes first, or it could pick a new destination after the stop.
  life.Stop();
  StopMoveMent();
  GetUp();
}

bool ZhuchengRobot::IsWalking() const { return !IsArrive() && !PAgent->Stopped(); }

void ZhuchengRobot::OnFrame() {
  // While he greets, the agent only pauses and keeps its path, so he walks on afterwards.
  PAgent->SetStopped(Time::Now() < greetsUntil);
  SetWalk(IsWalking());
  if (!IsWalking()) Fidget();
}

// What he does next, by its weight. A place to stroll to lies in the box around the middle.
struct Pastime {
  int weight;
  enum { Stroll, Stand, Rest } does;
  Vec3 middle, reach;
};
// The weights add up to 75, so two choices in three are to stand.
static constexpr Pastime Pastimes[] = {
    {10, Pastime::Stroll, {0, 0, 46}, {14, 0, 12}},   // over the square
    {5, Pastime::Stroll, {0, 2.36f, 21}, {1, 0, 1}},  // to the tower, where the fights are
    {5, Pastime::Stroll, {26.5f, 0, 31}, {1, 0, 6}},  // past the shops' windows
    {50, Pastime::Stand, {}, {}},
    {5, Pastime::Rest, {}, {}},  // on a bench
};

static const Pastime& Choose() {
  int all = 0;
  for (const Pastime& pastime : Pastimes) all += pastime.weight;
  // Each weight is taken off until the rest falls below 0: 17 becomes 7, then 2, then -3, which
  // picks the third row.
  int left = Random::Range(0, all);
  for (const Pastime& pastime : Pastimes)
    if ((left -= pastime.weight) < 0) return pastime;
  return Pastimes[0];
}

Routine ZhuchengRobot::Live() {
  constexpr float Moment = 3.3f;
  co_await Seconds(Random::Range(0.0f, Moment));  // not all at once
  for (;;) {
    const Pastime& now = Choose();
    if (now.does == Pastime::Rest) {
      co_await RestOnBench();
    } else if (now.does == Pastime::Stand) {
      co_await Seconds(Moment);
    } else {
      const Vec3 way(Random::Range(-now.reach.x, now.reach.x), 0, Random::Range(-now.reach.z, now.reach.z));
      const std::optional<Vec3> place = Nav::Sample(now.middle + way, 2);
      // If no walkable point is near or no path leads there, he simply chooses again.
      if (place && PAgent->SetDestination(*place)) co_await Until([this] { return IsArrive(); });
    }
    // This wait is needed even after a pastime that ended at once; without it the loop could spin
    // inside a single frame.
    co_await NextFrame();
  }
}

Routine ZhuchengRobot::RestOnBench() {
  const auto& chairs = ChairAndHandrailController::ChairAndHandrails;
  if (chairs.empty()) co_return;
  const Ref<ChairAndHandrailController> chair =
      std::next(chairs.begin(), Random::Range(0, static_cast<int>(chairs.size())))->second;
  const std::optional<Vec3> before = Nav::Sample(chair->Position() + chair->Object().ForwardAxis(), 2);
  if (!before || !PAgent->SetDestination(*before)) co_return;
  co_await Until([this] { return IsArrive(); });
  // While he walked, the chair may have gone or others may have taken its places.
  if (!chair || !Sit(*chair)) co_return;
  const double until = Time::Now() + Random::Range(5, 10);
  // He may also be made to stand up earlier, which ends the rest too.
  co_await Until([this, until] { return !IsSeated() || Time::Now() > until; });
  GetUp();
}

void ZhuchengRobot::Visit(Vec3 whom) {
  EndToLive();
  life = Run(GoTo(whom));
}

Routine ZhuchengRobot::GoTo(Vec3 whom) {
  constexpr float Apart = 1.4f;
  constexpr double Stays = 10;
  // He stops 1.4 m short, on the side he comes from. Without a way there he greets from where he
  // is.
  const std::optional<Vec3> beside = Nav::Sample(whom + Normalise(Position() - whom) * Apart, 2);
  if (beside && PAgent->SetDestination(*beside)) co_await Until([this] { return IsArrive(); });
  Greet(whom);
  co_await Seconds(Stays);
  // Everyday life goes on inside the same routine, so stopping life still ends it.
  co_await Live();
}

void ZhuchengRobot::GetUp() {
  if (!IsSeated()) return;
  Stand();
  // The agent has to learn where he stands now before it leads him again.
  PAgent->Warp(Position());
}

void ZhuchengRobot::ZCClick() {
  constexpr double Moment = 3;
  // OnFrame holds the agent until this time, so he doesn't walk off during the greeting.
  greetsUntil = Time::Now() + Moment;
  GetUp();
  if (const Ref<Camera> camera = Camera::Main()) Greet(camera->Position());
}
