#include "ui/RefreshUI.h"

#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

namespace {

constexpr double quietSeconds = 2.5;

// A drop that bounces while the player waits.
class WaitAnimation : public Component {
 public:
  void OnEnabled() override {
    Tween::MoveLocalY(Object(), height + 14, 0.45f).From(height).Loops(-1, Loop::BackAndForth).RealTime();
  }

 private:
  static constexpr float height = 22;
};
const RegisterComponent<WaitAnimation> registered;

}  // namespace

void RefreshUI::Show() {
  if (isShow) return;
  isShow = true;
  if (Instance)
    Instance->Apply();
  else
    Make();
}

void RefreshUI::UIHide() {
  isShow = false;
  if (Instance) Instance->Apply();
}

void RefreshUI::Hold(bool on) {
  isHeld = on;
  if (Instance)
    Instance->Apply();
  else if (on)
    Make();
}

void RefreshUI::PreLoad() {
  if (!Instance) Make();
}

// What was asked for while it was on its way counts.
void RefreshUI::Make() {
  Open(
      "refresh", [](RefreshUI& mask) { mask.Apply(); }, {.once = true, .aboveWindows = true}, [] { isShow = false; });
}

void RefreshUI::Apply() {
  if (const Ref<SceneObject> words = Object().Find("RefreshBG/Panel/Text"))
    words->Get<Text>()->Set(isHeld ? "网络断开，重连中..." : "请稍候...");
  if (isHeld && Object().ActiveSelf()) return;
  showTime = Time::Unscaled();
  if (const Ref<SceneObject> background = Object().Find("RefreshBG")) background->SetActive(false);
  Object().SetActive(isShow || isHeld);
}

void RefreshUI::OnStarted() { Object().GetOrAdd<Canvas>()->SetOrder(301); }

void RefreshUI::OnFrame() {
  if (Time::Unscaled() - showTime >= quietSeconds) Object().Find("RefreshBG")->SetActive(true);
}

void RefreshUI::OnDestroyed() {
  isShow = false;
  UISingleton::OnDestroyed();
}
