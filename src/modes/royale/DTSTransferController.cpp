/*
 * Stations list themselves while they live. Each one watches the player's distance and opens or
 * closes the map list as he crosses EnterDistance, while From works on the whole list for robots
 * and picks a random landing beside another station in the next zone.
 */
#include "modes/royale/DTSTransferController.h"

#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/physics/colliders.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/flow/ScenesManager.h"
#include "modes/royale/DTSNarrowSafetyRangeManager.h"
#include "modes/royale/ui/DTSMapListUI.h"

static const RegisterComponent<DTSTransferController> registered;

void DTSTransferController::OnCreated() { All.push_back(this); }

void DTSTransferController::OnDestroyed() {
  std::erase_if(All, [this](const Ref<DTSTransferController>& station) { return !station || station == this; });
}

std::optional<DTSTransferController::Trip> DTSTransferController::From(Vec3 place) {
  constexpr float Beside = 8;  // metres
  const auto away = [place](const Ref<DTSTransferController>& station) {
    return glm::distance(station->Position(), place);
  };
  // With no stations this is the end of the list, yet it is never dereferenced: the loop has
  // nothing to walk, and the empty landings return first.
  const auto nearest = std::ranges::min_element(All, {}, away);
  std::vector<Vec3> landings;
  for (const Ref<DTSTransferController>& station : All)
    if (station != *nearest && DTSNarrowSafetyRangeManager::Now().next.Holds(station->Position()))
      landings.push_back(station->Position() + Forward * Beside);
  if (landings.empty()) return {};
  return Trip{(*nearest)->Position(),
              landings[static_cast<size_t>(Random::Range(0, static_cast<int>(landings.size())))]};
}

void DTSTransferController::OnFrame() {
  constexpr int Pause = 10;  // frames
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (Time::Frame() % Pause != 0 || !own || !ScenesManager::IsGameRun() || own->flyController->IsFly) return;
  const bool isNear = glm::distance(own->Position(), Position()) < EnterDistance;
  // Stores the new state and compares the old, so the list opens once on entering. Who closes it
  // himself isn't asked again until he has left and come back.
  if (std::exchange(isEnter, isNear) == isNear) return;
  if (isNear)
    DTSMapListUI::Show(this);
  else if (DTSMapListUI::Instance)
    DTSMapListUI::Instance->Close();
}
