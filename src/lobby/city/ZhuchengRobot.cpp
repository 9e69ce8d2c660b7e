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

void ZhuchengRobot::OnStarted() { Run(Live()); }

bool ZhuchengRobot::IsWalking() const { return PAgent->HasPath() && !PAgent->Stopped(); }

void ZhuchengRobot::OnFrame() {
  PAgent->SetStopped(Time::Now() < greetsUntil);
  SetWalk(IsWalking());
  if (!IsWalking()) Fidget();
}

Routine ZhuchengRobot::Live() {
  constexpr float Width = 11, Depth = 7, Rest = 0.3f;  // of the square, from its middle; one way in three ends on a bench
  for (;;) {
    co_await Seconds(Random::Range(1.0f, 5.0f));
    const auto& chairs = ChairAndHandrailController::ChairAndHandrails;
    if (!chairs.empty() && Random::Range(0.0f, 1.0f) < Rest) {
      const auto chosen = std::next(chairs.begin(), Random::Range(0, static_cast<int>(chairs.size())));
      const Ref<ChairAndHandrailController> chair = chosen->second;
      const std::optional<Vec3> before = Nav::Sample(chair->Position() + chair->Object().ForwardAxis(), 2);
      if (!before || !PAgent->SetDestination(*before)) continue;
      co_await Until([this] { return !PAgent->HasPath(); });
      if (!chair || !Sit(*chair)) continue;
      co_await Seconds(Random::Range(5.0f, 10.0f));
      co_await Until([this] { return Time::Now() > greetsUntil; });
      Stand();
      PAgent->Warp(Position());
      continue;
    }
    const std::optional<Vec3> place =
        Nav::Sample({Random::Range(-Width, Width), 0, Random::Range(-Depth, Depth)}, 2);
    if (place && PAgent->SetDestination(*place)) co_await Until([this] { return !PAgent->HasPath(); });
  }
}

void ZhuchengRobot::ZCClick() {
  constexpr double Moment = 3;
  greetsUntil = Time::Now() + Moment;
  if (IsSeated()) return;
  if (const Ref<Camera> camera = Camera::Main()) {
    const Vec3 eye = camera->Position();
    Object().LookAt({eye.x, Position().y, eye.z});
  }
  SetWalk(false);
  Move("ZCClick");
}
