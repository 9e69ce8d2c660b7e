/*
 * Brings the window in over half a second, hides the fight's display, and after four seconds
 * closes itself and leaves the fight without asking the player.
 */
#include "modes/PVEFightLose.h"

#include "data/GameCache.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/hud/BeKilledInfor.h"
#include "fight/hud/FightingUI.h"

void PVEFightLose::Show() {
  Open("pvefightlose", [](PVEFightLose&) {}, {.once = true});
}

void PVEFightLose::OnStarted() {
  constexpr float Comes = 0.5f, Lasts = 4;  // seconds
  BeKilledInfor::HideWindow();
  if (FightingUI::Instance) FightingUI::Instance->Object().SetActive(false);
  // Unseen until the tween takes over.
  Object().GetOrAdd<Group>()->SetAlpha(0);
  Tween::FadeGroup(Object(), 1, Comes);
  Tween::Scale(Object(), 1, Comes).From(0.0f).Ease(OutBack);
  After(Lasts, [this] {
    Close();
    GameCache::LeaveFight();
  });
}
