#include "net/QueueUpUI.h"

#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

void QueueUpUI::ShowOK(const std::string& msg, std::function<void()> cancel, const std::string& cancelMsg) {
  if (Instance) return (*Instance->Window())["Root/Msg/Text"]->SetText(msg);
  Open("tishiselect",
       [=](QueueUpUI& window) {
         window.msg = msg;
         window.cancelMsg = cancelMsg;
         window.cancleCallBack = cancel;
       },
       {.once = true});
}

void QueueUpUI::OnStarted() {
  constexpr int AboveTheLogin = 199;
  Object().GetOrAdd<Canvas>()->SetOrder(AboveTheLogin);
  UIWrapper& root = *Window();
  for (const char* const unused : {"Root/OK", "Root/Close", "Root/Shop"}) root[unused]->Hide();
  root["Root/Msg/Text"]->SetText(msg);
  const Ref<UIWrapper> cancel = root["Root/Cancel"];
  cancel->Object().GetBelow<Text>()->Set(cancelMsg);
  Rect& place = *cancel->Object().GetRect();
  place.SetAnchoredPosition({0, place.AnchoredPosition().y});
  Tween::Scale(root["Root"]->Object(), 1, 0.3f).From(0.0f).Ease(OutBack);
  cancel->BindClick([this] {
    const std::function<void()> leave = cancleCallBack;
    Close();
    if (leave) leave();
  });
}
