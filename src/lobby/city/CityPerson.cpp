/*
 * Lets a person on the square sit, stand, greet, dance and move a little when idle. SitChair and
 * SitIndex record the place he holds: Sit takes it, and Stand or OnDestroyed gives it back,
 * without which it would stay taken.
 */
#include "lobby/city/CityPerson.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "lobby/walk/GesturePlayer.h"

static constexpr float Soonest = 10, Latest = 24;  // seconds between two moves of who does nothing

bool CityPerson::Sit(ChairAndHandrailController& wanted) {
  // Who sits already must not call Take, as it would mark a second place that nobody frees.
  const int free = IsSeated() ? -1 : wanted.Take();
  if (free < 0) return false;
  SitChair = &wanted;
  SitIndex = free;
  const SceneObject& seat = *wanted.SitPoints[static_cast<size_t>(free)];
  SetWalk(false);
  Object().SetPosition(seat.Position());
  Object().SetRotation(seat.Rotation());
  Set("SitType", static_cast<float>(wanted.SelfType));
  Move("Sit");
  nextMove = Time::Now() + Soonest;
  return true;
}

void CityPerson::Stand() {
  constexpr float Step = 1.5f;
  if (!IsSeated()) return;
  std::exchange(SitChair, nullptr)->Leave(SitIndex);
  Move("Stand");
  // One step forward off the seat, and down to height 0.
  const Vec3 ahead = Position() + Object().ForwardAxis() * Step;
  Object().SetPosition({ahead.x, 0, ahead.z});
}

void CityPerson::Greet(Vec3 whom) {
  Object().LookAt({whom.x, Position().y, whom.z});
  SetWalk(false);
  Move("ZCClick");
}

void CityPerson::Dance(const Item& gesture) {
  Stand();
  SetWalk(false);
  if (gestures) gestures->Play(gesture);
}

void CityPerson::OnDestroyed() {
  if (SitChair) SitChair->Leave(SitIndex);
}

void CityPerson::Fidget() {
  if (Time::Now() < nextMove || (gestures && gestures->Playing())) return;
  const float pause = IsSeated() ? Soonest : Random::Range(Soonest, Latest);
  // 0 means the timer hasn't started: the first call only sets it, so nobody stretches the moment
  // he appears.
  if (std::exchange(nextMove, Time::Now() + pause) == 0) return;
  Set("Idle", static_cast<float>(Random::Range(1, 4)));
  Move(IsSeated() ? "Shenyao" : "ChangeIdle");
}
