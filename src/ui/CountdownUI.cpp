/*
 * Shows the remaining seconds as digits and runs an action at the end. Count asks `_left` once a
 * frame, pops a digit whenever the number changes, and finishes through Stop, which others may
 * call earlier.
 */
#include "ui/CountdownUI.h"

#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "ui/AudioManager.h"

static constexpr int First = 10;

void CountdownUI::Show(std::function<void()> action, std::function<float()> left, Ref<SceneObject> clock) {
  Open("countdownui",
       [=](CountdownUI& window) {
         window._clock = clock;
         window._left = left;
         window._action = action;
       },
       {.fill = false});
}

void CountdownUI::OnStarted() {
  if (!_left) _left = [end = Time::Now() + First] { return static_cast<float>(end - Time::Now()); };
  if (_clock) Object().SetPosition(_clock->Position());  // the player may have moved it
  Run(Count());
}

Routine CountdownUI::Count() {
  // Rounded up: 9.2 seconds show 10, and exactly 9 show 9. Above ten nothing appears.
  for (int shown = 0; _left() > 0; co_await NextFrame())
    if (const int digit = Truncate(std::ceil(_left())); digit <= First && digit != shown) Pop(shown = digit);
  Stop();
}

void CountdownUI::Stop() {
  // With a second or more left the window closes without the action. The exchange leaves an empty
  // one behind, so a second Stop can't run it twice.
  if (_left() < 1) std::exchange(_action, [] {})();
  Close();
}

void CountdownUI::Pop(int digit) {
  AudioManager::PlayAudio(AudioName::数值翻滚);
  if (shown) shown->SetActive(false);
  shown = Object().Find(std::to_string(digit));
  shown->SetActive(true);
  Object().GetOrAdd<Group>()->SetAlpha(1);
  // Until the next one, the clock is seen again.
  Tween::Scale(shown, 1, 0.3f).From(0.2f).Then([this] { Tween::FadeGroup(Object(), 0, 0.3f); });
}
