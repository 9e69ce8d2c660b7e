/*
 * Shows at the end of a lesson what share of the map the player has painted. OnStarted takes him
 * off the map, turns the camera down on it and asks for his portrait and for the count of the
 * paint, which both arrive by callback. ShowShare then fills in the bar, the figures and the
 * badge. Leave closes the window and lets the caller go on.
 */
#include "tutorial/GuiderResult.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightingUI.h"
#include "fight/paint/QXFight.h"
#include "ui/AudioManager.h"
#include "ui/RTTManager.h"
#include "ui/UIService.h"

static const RegisterComponent<GuiderResultMono> view;

void GuiderResult::Show(std::function<void()> closed) {
  // `closed` goes in twice: the window keeps it for Leave, and Open calls it if the window can't
  // be loaded.
  Open("guiderresult", [closed](GuiderResult& window) { window.closed = closed; }, {.once = true}, closed);
}

void GuiderResult::OnStarted() {
  constexpr int Judging = 60049;
  AudioManager::PlayAudio(Judging);
  View->Button->BindClick([this] { Leave(); });
  View->Badge->SetActive(false);
  View->Filled1->fill = 0;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  // With no player there is nothing to count, but Leave still runs `closed`.
  if (!own) return Leave();
  own->Object().SetActive(false);  // nothing happens to him any more
  LookDown();
  const PlayerInfo& info = *own->PlayerInfo;
  UIService::CreateCharacterModelImg(*this, CharacterLook::Of(*info.ORoomUserInfo).In(info.SelfTrueColor()),
                                     "GuiderResult", [this](RTTUnit* stage) {
                                       if (stage) View->Portrait->SetTexture(stage->Texture());
                                     });
  View->Filled1->colour = info.SelfTrueColor();
  // The count may come when the window is gone, so the callback holds a Ref and tests it.
  QXFight::CalculateResult(info.SelfPaintColor, info.OtherPaintColor,
                           [self = Ref(this)](int mine, int other, int bare) {
                             if (self) self->ShowShare(mine, other, bare);
                           });
}

// What he has painted lies behind the window.
void GuiderResult::LookDown() {
  if (FightingUI::Instance) FightingUI::Instance->Object().SetActive(false);
  const Ref<CameraFlowFighting> camera = LiveForEver::CameraFlow;
  if (!camera) return;
  camera->flowGameObject = nullptr;
  Tween::KillAll(camera->Object());  // his landing shook it
  // From a height of 80 straight down, 30 degrees take in about 43 units of ground at height 0: 2
  // * 80 * tan 15°.
  camera->Object().SetPosition({-16, 80, 58});
  camera->Object().SetEulerDegrees({90, 0, 0});
  camera->Get<Camera>()->fieldOfView = 30;
}

void GuiderResult::Leave() {
  // Emptied first, so that a second call can't run it again.
  const std::function<void()> call = std::exchange(closed, {});
  Close();
  if (call) call();
}

void GuiderResult::ShowShare(int own, int other, int bare) {
  constexpr int Win = 60023;
  // Rounded to tenths, so bar and text agree: 430 of 1000 gives 4.3, then 4, and shows 40%. The 1
  // keeps an empty count from dividing by zero.
  const float share =
      std::round(10 * static_cast<float>(own) / static_cast<float>(std::max(1, own + other + bare))) / 10;
  const int percent = static_cast<int>(std::lround(share * 100));
  Tween::Fill(View->Filled1->Object(), share, 1);
  View->Percent2->Set(Format("{}%", percent));
  View->Info->Set(Format("喷射面积：<size=35><color=yellow>{}%</color></size>", percent));
  View->Badge->SetActive(true);
  Tween::Scale(View->Badge, 1, 0.4f).From(3.0f);
  AudioManager::PlayAudio(Win);
}
