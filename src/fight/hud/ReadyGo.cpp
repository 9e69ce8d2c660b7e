/*
 * Plays the opening words as one timed routine: letters one by one, a wait, their exit, then the
 * second word. The action is kept in the window and runs once the routine has closed it.
 */
#include "fight/hud/ReadyGo.h"

#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "ui/AudioManager.h"

void ReadyGo::Show(std::function<void()> action) {
  AudioManager::PlayAudio(AudioName::ReadyGo);
  Open("readygo", [action](ReadyGo& window) { window._action = action; }, {}, action);
}

void ReadyGo::OnStarted() { Run(Spell()); }

// Two ink-fish take turns to burst into letters, which leap away before the second word.
Routine ReadyGo::Spell() {
  // Turns has an angle for each letter, so "Letters" may have at most five children.
  constexpr float Step = 0.2f, Grow = 0.3f, Turns[] = {0, 0, 0, 18, 10};
  const std::vector<SceneObject*> letters = Object().Find("Letters")->Children();
  for (size_t i = 0; i < letters.size(); ++i) {
    const Ref<SceneObject> letter = letters[i], octopus = Object().Find(i % 2 ? "OctopusBg2" : "OctopusBg1");
    octopus->SetActive(true);
    octopus->SetLocalPosition(letter->LocalPosition());
    octopus->SetLocalEuler({0, 0, Turns[i]});
    Tween::Scale(octopus, 1.2f, Grow).From(0.8f);
    Tween::FadeGroup(octopus, 0, Step).From(1);
    co_await Seconds(Step);
    letter->SetActive(true);
    Tween::Scale(letter, 0.8f, Step).Then([letter] {
      letter->SetLocalScale(1);
      Tween::Fade(letter->Find("Bg"), 0, Step);
    });
  }
  // Fills up the time so that the second word comes at UntilGo. Five letters take 1 second, this
  // wait is 3 - 0.2 * 7 = 1.6, and the exit below takes 0.4: 3 in all. Changed steps must keep
  // that sum.
  co_await Seconds(UntilGo - Step * static_cast<double>(letters.size() + 2));
  for (const Ref<SceneObject> letter : letters) {
    Tween::SpinLocal(letter, {0, 0, 10}, Step).Delay(Step);
    Tween::Scale(letter, 0.8f, Step);
  }
  co_await Seconds(2 * Step);
  Object().Find("Letters")->SetActive(false);
  const Ref<SceneObject> go = Object().Find("go"), splash = go->Find("gobg");
  go->SetActive(true);
  Tween::Scale(go, 0.8f, Grow);
  co_await Seconds(Grow);
  splash->SetActive(true);
  Tween::FadeGroup(splash, 0, Grow);
  Tween::Scale(go, 0.5f, Grow);
  co_await Seconds(Grow);
  // Taken out before Close, so it no longer depends on the window. It runs two Grow steps, 0.6
  // seconds, after the second word appears.
  const auto next = std::move(_action);
  Close();
  if (next) next();
}
