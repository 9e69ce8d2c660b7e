#include "fight/hud/ReadyGo.h"

#include "core/AudioManager.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

void ReadyGo::Show(std::function<void()> action) {
  AudioManager::PlayAudio(AudioName::ReadyGo);
  Open("readygo", [action](ReadyGo& window) { window._action = action; }, {}, action);
}

void ReadyGo::OnStarted() { Run(Spell()); }

Routine ReadyGo::Spell() {
  constexpr float Shown = 0.7f;
  const Ref<SceneObject> letters = Object().Find("Letters"), octopus = letters->Find("Octopus"),
                         go = Object().Find("go");
  for (const char* name : {"R", "e", "a", "d", "y"}) {
    const Ref<SceneObject> letter = letters->Find(name);
    Tween::MoveLocalX(octopus, letter->LocalPosition().x, Step);
    Tween::MoveLocalY(octopus, 60, Step / 2).From(10.0f).Loops(2, Loop::BackAndForth);
    co_await Seconds(Step);
    letter->SetActive(true);
    Tween::Scale(letter, 1, Step).From(0.5f).Ease(OutBack);
    Tween::Fade(letter->Find("Bg"), 0, Step).Delay(Step);
  }
  Tween::Scale(letters, 0.3f, Leap).Ease(InBack);
  Tween::SpinLocal(letters, {0, 0, 10}, Leap);
  co_await Seconds(Leap);
  letters->SetActive(false);
  go->SetActive(true);
  Tween::Scale(go, 1, Leap).From(0.3f).Ease(OutBack);
  co_await Seconds(Shown);
  const auto next = std::move(_action);
  Close();
  if (next) next();
}
