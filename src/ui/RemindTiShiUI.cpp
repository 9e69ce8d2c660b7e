/*
 * Opens a window that counts the seconds until the server opens. The routine started with the
 * window writes the time once a second and leaves for the login at the end; the button leaves by
 * the same way at once.
 */
#include "ui/RemindTiShiUI.h"

#include "core/MapAction.h"
#include "engine/scene/tween.h"
#include "ui/Screens.h"

void RemindTiShiUI::Show(float startServerTime) {
  Open("remindtishi", [=](RemindTiShiUI& window) {
    window.OpenAnimator();
    window.startServerTime = startServerTime;
  });
}

void RemindTiShiUI::OpenAnimator() {
  OpenByFade(0.3f);
  Tween::Scale(Object().Find("Root"), 1, 0.3f).From(0.0f).Ease(OutBack);
}

void RemindTiShiUI::CloseAnimator(std::function<void()> callBack) {
  Tween::FadeGroup(Object(), 0, 0.3f);
  Tween::Scale(Object().Find("Root"), 0, 0.3f).Ease(InBack).Then(std::move(callBack));
}

void RemindTiShiUI::OnStarted() {
  (*Window())["Root/Button"]->BindClick([this] { Return(); });
  Run(Count());
}

Routine RemindTiShiUI::Count() {
  const Ref<UIWrapper> time = (*Window())["Root/Image/time"];
  for (;; startServerTime -= 1) {
    // Waits before the first text: a start of 2 shows 00:00:02 after one second and returns after
    // three.
    co_await Seconds(1);
    const int seconds = std::max(0, Truncate(startServerTime));
    // 3725 seconds read 01:02:05.
    time->SetText(Format("{:D2}:{:D2}:{:D2}", seconds / 3600, seconds / 60 % 60, seconds % 60));
    if (startServerTime <= 0) break;
  }
  Return();
}

void RemindTiShiUI::Return() {
  // It may come in a fight: that ends here, and its connection with it.
  MapAction::gGammeScenesStat == GammeScenesStat::战斗 ? MapAction::BackLogin() : Screens::Open("LoginUI");
  Close();
}
