#include "ui/CountdownUI.h"

#include "engine/scene/tween.h"

void CountdownUI::Show(std::function<void()> action) {
  if (isSettled && isSettled()) return;
  Open("countdownui", [=](CountdownUI& window) { window._action = action; }, {.fill = false});
}

void CountdownUI::OnStarted() {
  Pop(CoolTimes);
  Run(Count());
}

Routine CountdownUI::Count() {
  while (true) {
    co_await Seconds(1);
    if (isHeld && isHeld()) continue;
    if (--CoolTimes < 1) break;
    Pop(CoolTimes);
  }
  if (_action) _action();
  Close();
}

void CountdownUI::Pop(int digit) {
  const Ref<SceneObject> node = Object().Find(std::to_string(digit));
  node->SetActive(true);
  Tween::Scale(node, 1, 0.3f).From(0.2f).Then([node] { Tween::Fade(node, 0, 0.3f); });
}
