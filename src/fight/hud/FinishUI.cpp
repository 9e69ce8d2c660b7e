/*
 * Plays the closing banner of a fight and then hands over to whatever the caller passed in. Show
 * closes windows that could cover it, stops the own fighter's movement and opens the banner.
 * OnStarted halts the remaining controls and begins a chain in which each tween starts the next
 * step: the words slide in, FinishCallback fades the background, and Enlarge scales the picture,
 * closes the window and runs the action.
 */
#include "fight/hud/FinishUI.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/BeKilledInfor.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FightPanelSetUI.h"
#include "fight/hud/FlyUIController.h"
#include "fight/hud/NowSituationUI.h"
#include "fight/hud/PotUI.h"
#include "ui/AudioManager.h"
#include "ui/ScreenScaleManager.h"

void FinishUI::CloseWindows() {
  for (const Ref<UILogic>& window : {Ref<UILogic>(NowSituationUI::Instance), Ref<UILogic>(FightPanelSetUI::Instance)})
    if (window) window->Close();
  // Windows that this code doesn't name can listen to this event and close themselves.
  WindowsClose();
}

void FinishUI::Show(std::function<void()> action) {
  GameCache::RobotGameOver();
  CloseWindows();
  if (FlyUIController::Instance) FlyUIController::Instance->DieForCloseMinimap(1);
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer()) own->mCharactrerController->SetEnabled(false);
  Open(
      "finishui",
      [action](FinishUI& banner) {
        constexpr int OverWindows = 300;
        banner.Object().GetOrAdd<Canvas>()->SetOrder(OverWindows);
        banner._action = action;
      },
      {}, action);
}

void FinishUI::ResetBgSize() {
  Rect& background = *(*Window())["Bg"]->Object().GetRect();
  // Pushes both corners outwards by the same offset, so the background also covers the margins
  // that the screen's scaling leaves.
  background.SetOffsetMin(-ScreenScaleManager::offset);
  background.SetOffsetMax(ScreenScaleManager::offset);
}

void FinishUI::StopEverything() {
  if (PotUI::IsOpen()) Debuger::Log("PotUI  Close");
  PotUI::Close();
  BeKilledInfor::HideWindow();
  if (FightBaseUI::BInstance) {
    FightBaseUI::BInstance->UIBloodScreen->Hide();
    FightBaseUI::BInstance->ReleaseSticks();
  }
  if (const Ref<PlayerControllerManager> own = GameCache::MainPlayer()) {
    own->PlayerInfo->SetCannotDoAnything();
    own->StandStill();
    own->SetEnabled(false);
  }
}

void FinishUI::OnStarted() {
  constexpr int Sound = 60039;
  constexpr Vec3 Place{-2.6f, 61, 0};
  constexpr Colour Dim = Colour::Bytes(150, 150, 150), Calm = Colour::Bytes(200, 200, 200);
  StopEverything();
  const Ref<SceneObject> splash = Object().Find("Parent/Image1"), words = Object().Find("Parent/Image4");
  // Of the tweens here this one ends last, after 0.4 + 0.5 seconds, so it carries the chain on.
  // With 2 seconds of fading and 0.5 of growing, the action runs about 3.4 seconds after the
  // start.
  Tween::MoveLocal(words, Place, 0.5f).Delay(0.4f).Then([this] { FinishCallback(); });
  Tween::Tint(splash, Dim, 0.5f).Delay(0.3f);
  Tween::Tint(words, Calm, 0.5f).Delay(0.4f);
  AudioManager::PlayAudio(Sound);
}

void FinishUI::FinishCallback() {
  Tween::Fade((*Window())["Bg"]->Object(), 100 / 255.0f, 2).Then([this] { Enlarge(); });
}

void FinishUI::Enlarge() {
  Tween::Scale((*Window())["Parent"]->Object(), 2, 0.5f).Then([this] {
    // Taken out before Close, because the banner and its _action may not outlive it. After that
    // just the local copy is used.
    const auto next = std::move(_action);
    Close();
    if (next) next();
  });
}
