/*
 * Measures twice a second how far the own fighter is from an item point, and tells him when he
 * crosses its range.
 */
#include "fight/flow/MapItemBehaviour.h"

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"

static const RegisterComponent<MapItemBehaviour> registered;
static const RegisterComponent<MapPositionBehaver> marker;

Routine MapItemBehaviour::CheckDistence() {
  constexpr double Pause = 0.5;
  for (;; co_await Seconds(Pause)) {
    const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
    if (!own) continue;
    const bool near = glm::distance(own->Position(), Position()) < distence;
    // The exchange stores the new state and yields the old one, so staying inside isn't told
    // again.
    if (near != std::exchange(isEnter, near)) near ? own->EnterItemDistence(*this) : own->ExitItemDistence(*this);
  }
}
