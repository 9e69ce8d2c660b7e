/*
 * Holds one waiting message with a single button to give up. While the window is open, another
 * ShowOK changes its text and nothing else: the first call's callback and button label stay.
 */
#include "login/QueueUpUI.h"

#include "engine/ui/widgets.h"

void QueueUpUI::ShowOK(const std::string& msg, std::function<void()> cancel, const std::string& cancelMsg) {
  if (Instance) return Instance->SetMsg(msg);
  Open("tishiselect",
       [=](QueueUpUI& window) {
         // OnStarted reads these fields, so they must be filled in before it runs.
         window.msg = msg;
         window.cancelMsg = cancelMsg;
         window.cancleCallBack = cancel;
       },
       {.once = true});
}

void QueueUpUI::SetMsg(const std::string& text) { (*Window())["Root/Msg/Text"]->SetText(text); }

void QueueUpUI::AnimatorClose() {
  (*Window())["Root"]->CloseAnimation([this] { Close(); });
}

void QueueUpUI::OnStarted() {
  constexpr int AboveTheLogin = 199;
  Object().GetOrAdd<Canvas>()->SetOrder(AboveTheLogin);
  UIWrapper& root = *Window();
  for (const char* const unused : {"Root/OK", "Root/Close", "Root/Shop"}) root[unused]->Hide();
  SetMsg(msg);
  const Ref<UIWrapper> cancel = root["Root/Cancel"];
  cancel->Object().GetBelow<Text>()->Set(cancelMsg);
  Rect& place = *cancel->Object().GetRect();
  // Cancel is the one button left, so it goes to x 0 and keeps its height.
  place.SetAnchoredPosition({0, place.AnchoredPosition().y});
  root["Root"]->OpenAnimation();
  cancel->BindClick([this] {
    AnimatorClose();
    // Taken out before it is called, so a second press during the closing animation doesn't leave
    // twice.
    if (const auto leave = std::exchange(cancleCallBack, nullptr)) leave();
  });
}
