/*
 * Colours an image each frame by how badly the player is hurt. The colour is kept in OClor, set at
 * the start and renewed while IsCanColor holds; the opacity follows from the hit points.
 */
#include "fight/hud/BloodScreenController.h"

#include "data/GameCache.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

static const RegisterComponent<BloodScreenController> registered;

void BloodScreenController::OnCreated() { Instance = this; }

void BloodScreenController::OnStarted() {
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer()) SetOtherColor(own->PlayerInfo->OtherColor);
}

void BloodScreenController::SetOtherColor(const QxColor& colour) { OClor = colour; }

void BloodScreenController::OnFrame() {
  constexpr float ShowBlood = 0.75f;  // share of the hit points from which on it shows
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own) return;
  if (own->PlayerInfo->IsCanColor()) SetOtherColor(own->PlayerInfo->OtherColor);
  const float left = own->PlayerInfo->Hp->IsDie() ? 0 : own->PlayerInfo->Hp->GetProportion();
  // Nothing above 0.75. At 0.75 it sets in with an opacity of 0.25, at 0.4 it has 0.6, and a dead
  // player, counted as 0, gets the full 1.
  Get<Image>()->SetColour(OClor.ToColor().Alpha(left > ShowBlood ? 0 : std::min(1.0f, 1 - left)));
}
