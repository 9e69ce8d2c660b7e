/*
 * Moves scenery, warns at crossings and runs moving stairs. Poses are worked out anew on each
 * frame from the fight's clock and what OnStarted measured, so a client that joins late or drops
 * frames still gets the same picture. The mover turns the clock into a share of its way, and the
 * signal asks the mover it watches how long it will still wait. OnStarted has to come before the
 * first OnFrame.
 */
#include "modes/ClockMover.h"

#include "data/GameCache.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "ui/AudioManager.h"

static const RegisterComponent<ClockMover> registered;
static const RegisterComponent<EscalatorController> escalator;
static const RegisterComponent<CrossingSignal> crossing;

void ClockMover::OnStarted() {
  startPos = Object().LocalPosition();
  startAngles = EulerAngles(Object().LocalRotation());
}

// One round is the rest and then the way. With rest 5 and Duration 25, second 40 is 10 seconds
// into round 1, of which 5 were rest: 5 / 25 = 0.2, and 0.8 on the way back. The clamp holds the
// share at 0 during the rest. Duration must be above 0, which Goes() checks for OnFrame.
float ClockMover::ShareOfWay(float seconds) const {
  const float each = rest + Duration, way = std::floor(seconds / each);
  const float share = std::clamp((seconds - way * each - rest) / Duration, 0.0f, 1.0f);
  return !startsOver && static_cast<int>(way) % 2 ? 1 - share : share;
}

// With rest 5 and Duration 25, second 32 is 2 into its round and gives 3; second 40 gives 5 - 10,
// held at 0. Without a fight it is the whole rest.
float ClockMover::UntilItGoes() const {
  const Ref<Fight> fight = Fight::Now();
  const float each = rest + Duration, passed = fight ? fight->ServerMSGClockTime : 0;
  return std::max(0.0f, rest - std::fmod(passed, each));
}

void ClockMover::OnFrame() {
  const Ref<Fight> fight = Fight::Now();
  if (!fight || fight->ServerMSGClockTime <= 0) return;
  if (Goes()) {
    Object().SetLocalPosition(glm::mix(startPos, targetPos, ShareOfWay(fight->ServerMSGClockTime)));
    // Counted from the end of the rest, so that the number changes when it sets out: with rest 5
    // and Duration 25, second 5 gives 0 and second 35 gives 1.
    const int way = static_cast<int>((fight->ServerMSGClockTime - rest) / (rest + Duration));
    // The cast cuts towards zero, so the first rest would count as way 0 too; the test against
    // rest must stand before the exchange, or the sound would come too early.
    if (Audio && fight->ServerMSGClockTime >= rest && std::exchange(heard, way) != way) {
      constexpr float Far = 60;  // metres
      if (!voice) voice = Object().GetOrAdd<AudioSource>();
      voice->range = Far;
      AudioManager::PlayAudio(Audio, voice);
    }
  }
  if (mSpeed != Vec3(0)) Object().SetLocalRotation(Euler(startAngles + mSpeed * fight->ServerMSGClockTime));
  if (deadly != Vec3(0) && ScenesManager::IsGameRun()) RunOver();
}

// Each client speaks for its own fighters.
void ClockMover::RunOver() const {
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || !fighter->PlayerInfo->RunsHere() || fighter->PlayerInfo->Hp->IsDie()) continue;
    // Measured along the scenery's own axes, so the box turns with it. The absolute value lets one
    // comparison serve both sides: a deadly.x of 1.5 covers 3 across.
    const Vec3 way = glm::abs(glm::inverse(Object().Rotation()) * (fighter->Position() + Up - Position()));
    if (way.x <= deadly.x && way.y <= deadly.y && way.z <= deadly.z) fighter->rpcPlayerManager->HitByTrain();
  }
}

void CrossingSignal::OnFrame() {
  constexpr double Blink = 0.45, Ring = 2;
  const bool warns = train && ScenesManager::IsGameRun() && train->UntilItGoes() < ahead;
  const auto turn = static_cast<size_t>(Time::Now() / Blink);
  // Neighbours differ by one and so are never lit together. The loop comes before the return
  // below, because it also puts the lamps out when the warning ends.
  for (size_t i = 0; i < Lamps.size(); ++i) Lamps[i]->SetActive(warns && (turn + i) % 2);
  if (!warns || !Audio || Time::Now() < rings) return;
  rings = Time::Now() + Ring;
  // The bell hangs on the parent of the first lamp, so a signal with Audio needs at least one
  // lamp.
  if (!bell) bell = Lamps.front()->Parent()->GetOrAdd<AudioSource>();
  AudioManager::PlayAudio(Audio, bell);
}

void EscalatorController::OnStarted() {
  // Points at 0, 3 and 7 metres along the track give {0, 3, 7}. A track of fewer than two points
  // leaves only the 0, and OnFrame then does nothing.
  far.assign(1, 0);
  for (size_t i = 1; i < track.size(); ++i) far.push_back(far.back() + glm::distance(track[i - 1], track[i]));
}

void EscalatorController::OnFrame() {
  const Ref<Fight> fight = Fight::Now();
  const size_t steps = Object().ChildCount();
  if (!fight || far.back() <= 0) return;
  for (size_t i = 0; i < steps; ++i) {
    // Spreads the steps evenly: four on 10 metres start at 0, 2.5, 5 and 7.5.
    const float ahead = far.back() * static_cast<float>(i) / static_cast<float>(steps);
    const float at = std::fmod(fight->ServerMSGClockTime * Speed + ahead, far.back());
    // The first point beyond the step. With {0, 3, 7} and at = 5 it is point 2, so the step stands
    // 2 metres past point 1. As far begins with 0, next is at least 1 and next - 1 exists. Of two
    // equal points the later one is passed as well, so no way of zero length is normalised.
    const auto next = std::min(static_cast<size_t>(std::ranges::upper_bound(far, at) - far.begin()), far.size() - 1);
    const Vec3 way = Normalise(track[next] - track[next - 1]);
    Object().Child(i)->SetLocalPosition(track[next - 1] + way * (at - far[next - 1]));
    Object().Child(i)->SetLocalRotation(LookRotation(way));
  }
}
