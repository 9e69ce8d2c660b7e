/*
 * Lets a line of text slide up and swell, then hides its object after 1.5 seconds without closing
 * the view.
 */
#include "ui/TipUI.h"

#include "engine/base/clock.h"

static constexpr double shownSeconds = 1.5;

void TipUI::Show(const std::string& infor) {
  Open("tipui", [=](TipUI& tip) { tip.SetInfor(infor); }, {.fill = false, .once = true});
}

void TipUI::SetInfor(const std::string& infor) {
  _showTime = Time::Now();
  // Tweens of an earlier tip would pull at the same panel.
  for (Tween& tween : std::exchange(_twList, {})) tween.Kill();
  Object().SetActive(true);
  const Ref<SceneObject> panel = Object().Find("BG");
  (*Window())["BG/Infor"]->SetText(infor);
  panel->SetLocalPosition({0, -247, 0});
  _twList.push_back(Tween::MoveLocal(panel, {0, -180, 0}, 0.2f));
  // The way back to normal size is kept in the list too, so that the next tip can stop it.
  _twList.push_back(
      Tween::Scale(panel, 1.5f, 0.2f).Then([this, panel] { _twList.push_back(Tween::Scale(panel, 1, 0.2f)); }));
}

void TipUI::OnFrame() {
  if (Time::Now() - _showTime >= shownSeconds) Object().SetActive(false);
}
