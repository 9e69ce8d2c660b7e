/*
 * Decides from a flag and a few counters whether the waiting window is there and what it says.
 * Every change goes through Change, which applies the state to the window or, when there is none
 * yet, opens it. The window takes touches at once, but its background and text come only after a
 * delay, so short waits stay unseen.
 */
#include "ui/RefreshUI.h"

#include "data/GameCache.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

namespace {

// What is said, and after how many seconds; after how many more one may leave.
struct Words {
  const char* text = "";
  double after = 0, leave = 0;
};
// Indexed by For, so the order must be that of the enum. A leave of 0 means that there is no way
// out.
constexpr Words Says[] = {
    {}, {"请稍候...", 2.5}, {"网络不稳定，正在重新连接...", 0.5}, {"网络断开，重连中...", 2.5, 12}};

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
  if (unasked) return;
  asks = true;
  Change();
}

void RefreshUI::UIHide() {
  asks = false;
  Change();
}

// Counted, not flagged: with two holds for the same reason, the wait goes on until both are gone.
RefreshUI::Hold::Hold(For what) : what(what) {
  ++held[static_cast<size_t>(what)];
  Change();
}

RefreshUI::Hold::~Hold() {
  --held[static_cast<size_t>(what)];
  Change();
}

RefreshUI::For RefreshUI::Now() {
  // The more serious reason is asked first: a lost fight hides a lost link, and either hides a
  // pending answer.
  for (const For what : {For::Fight, For::Link})
    if (held[static_cast<size_t>(what)] > 0) return what;
  return asks ? For::Answer : For::Nothing;
}

void RefreshUI::Change() {
  if (Instance)
    Instance->Apply();
  else if (Now() != For::Nothing)
    Make();
}

void RefreshUI::PreLoad() {
  if (!Instance) Make();
}

// What was asked for while it was on its way counts.
void RefreshUI::Make() {
  Open("refresh", [](RefreshUI& mask) { mask.Apply(); }, {.once = true, .aboveWindows = true}, [] { asks = false; });
}

void RefreshUI::Apply() {
  const For now = Now();
  Object().SetActive(now != For::Nothing);
  // The same reason again leaves the clock alone, so repeated calls can't put off the text.
  // Another reason starts from zero: Leave comes 12 seconds after Fight took over.
  if (std::exchange(shown, now) == now) return;
  since = Time::Unscaled();
  Object().Find("RefreshBG")->SetActive(false);
  Object().Find("RefreshBG/Panel/Text")->Get<Text>()->Set(Says[static_cast<size_t>(now)].text);
}

void RefreshUI::OnStarted() {
  Object().GetOrAdd<Canvas>()->SetOrder(301);
  Object().Find("RefreshBG/Leave")->GetOrAdd<UIWrapper>()->BindClick([] { GameCache::LeaveFight(); });
}

void RefreshUI::OnFrame() {
  const Words& words = Says[static_cast<size_t>(shown)];
  const double passed = Time::Unscaled() - since;
  Object().Find("RefreshBG")->SetActive(passed >= words.after);
  Object().Find("RefreshBG/Leave")->SetActive(words.leave > 0 && passed >= words.leave);
}

void RefreshUI::OnDestroyed() {
  // The held counts stay as they are, because each Hold takes back its own when it ends.
  asks = false;
  UISingleton::OnDestroyed();
}
