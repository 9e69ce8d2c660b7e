#include "modes/ClockMover.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "engine/audio/audio.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"

static const RegisterComponent<ClockMover> registered;

void ClockMover::OnStarted() {
  startPos = Object().LocalPosition();
  startAngles = EulerAngles(Object().LocalRotation());
}

float ClockMover::ShareOfWay(float seconds) const {
  const float each = rest + Duration, way = std::floor(seconds / each);
  const float share = std::clamp((seconds - way * each - rest) / Duration, 0.0f, 1.0f);
  return !startsOver && static_cast<int>(way) % 2 ? 1 - share : share;
}

void ClockMover::OnFrame() {
  const Ref<Fight> fight = Fight::Now();
  if (!fight || fight->passed <= 0) return;
  if (Goes()) {
    Object().SetLocalPosition(glm::mix(startPos, targetPos, ShareOfWay(fight->passed)));
    const int way = static_cast<int>((fight->passed - rest) / (rest + Duration));
    if (Audio && fight->passed >= rest && std::exchange(heard, way) != way) {
      constexpr float Far = 60;  // metres
      if (!voice) voice = Object().GetOrAdd<AudioSource>();
      voice->range = Far;
      AudioManager::PlayAudio(Audio, voice);
    }
  }
  if (mSpeed != Vec3(0)) Object().SetLocalRotation(Euler(startAngles + mSpeed * fight->passed));
  if (deadly != Vec3(0) && ScenesManager::IsRunning()) RunOver();
}

// Each client speaks for its own fighters.
void ClockMover::RunOver() const {
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || !fighter->PlayerInfo->RunsHere() || fighter->PlayerInfo->Hp->IsDie()) continue;
    const Vec3 way = glm::abs(glm::inverse(Object().Rotation()) * (fighter->Position() + Up - Position()));
    if (way.x <= deadly.x && way.y <= deadly.y && way.z <= deadly.z) fighter->rpcPlayerManager->HitByTrain();
  }
}
