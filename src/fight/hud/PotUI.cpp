/*
 * Shows the own player's ink supply as a filling picture with an endlessly growing ring. Show
 * creates the window on first need and afterwards only hides or reveals it, whereas Close destroys
 * it.
 */
#include "fight/hud/PotUI.h"

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

void PotUI::Show(bool isShow) {
  if (Instance) return Instance->Window()->SetShow(isShow);
  // Hiding a pot that was never opened must not create one.
  if (!isShow) return;
  Open("potuipanel", [](PotUI& pot) { pot.Object().SetIndex(0); }, {.fill = false, .once = true});
}

void PotUI::Close() {
  if (Instance) Instance->Object().Destroy();
}

void PotUI::OnStarted() {
  constexpr float CircleTime = 0.6f;
  const Colour ink = GameCache::MainPlayer()->PlayerInfo->SelfTrueColor();
  UIWrapper& window = *Window();
  PotContext = window["Ink"];
  PotContext->SetImageColor(ink);
  window["Ring"]->SetImageColor(ink);
  Tween::Scale(window["Ring"]->Object(), 1.2f, CircleTime).From(0.2f).Loops(-1);
  // Runs between the ink colour and one 0.2 brighter per channel. It is kept so that OnFrame can
  // pause it when the pot is full.
  colorTween = Tween::Tint(PotContext->Object(), {ink.r + 0.2f, ink.g + 0.2f, ink.b + 0.2f, 1}, 0.1f)
                   .Loops(-1, Loop::BackAndForth);
}

// It flickers while there is room for more.
void PotUI::OnFrame() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!own) return;
  const float full = own->PlayerInfo->Ink.GetProportion();
  PotContext->SetFillAmount(full);
  if (full < 1)
    colorTween.Play();
  else
    colorTween.Pause();
}
