#include "ui/CountdownUI.h"

#include "core/AudioManager.h"
#include "engine/scene/tween.h"

void CountdownUI::Show(std::function<float()> left, std::function<void()> action) {
  Open("countdownui",
       [=](CountdownUI& window) {
         window._left = left;
         window._action = action;
       },
       {.fill = false});
}

void CountdownUI::OnStarted() { Run(Count()); }

Routine CountdownUI::Count() {
  constexpr int First = 10;
  for (int shown = 0; _left() > 0; co_await NextFrame())
    if (const int digit = Truncate(std::ceil(_left())); digit <= First && digit != shown) Pop(shown = digit);
  Stop();
}

void CountdownUI::Stop() {
  if (_left() < 1) std::exchange(_action, [] {})();
  Close();
}

void CountdownUI::Pop(int digit) {
  AudioManager::PlayAudio(AudioName::数值翻滚);
  const Ref<SceneObject> node = Object().Find(std::to_string(digit));
  node->SetActive(true);
  Tween::Scale(node, 1, 0.3f).From(0.2f).Then([node] { Tween::Fade(node, 0, 0.3f); });
}
