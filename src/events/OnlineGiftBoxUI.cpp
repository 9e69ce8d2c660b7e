// A box that opens after some minutes of play: a panel of the welfare window.
#include "events/PanelHost.h"

#include "core/UtilTool.h"
#include "events/OnlineGift.h"
#include "ui/Msg.h"

namespace {

class OnlineGiftBoxUIMono : public ActivitySubUIBaseMono {
 public:
  Ref<Text> Time;
  Ref<SceneObject> Box, OpenBox;
  Ref<UIWrapper> Btn;
  FIELDS_AFTER(ActivitySubUIBaseMono, Time, Box, OpenBox, Btn)
};
const RegisterComponent<OnlineGiftBoxUIMono> view;

class OnlineGiftBoxUI : public Component {
 public:
  void OnStarted() override {
    Get<OnlineGiftBoxUIMono>()->Btn->BindClick([this] {
      if (OnlineGift::SecondsLeft() > 0) return Msg::ShowMsgErr("累计时长不足！");
      OnlineGift::Claim({*this, [this](const Reply& reply) {
                           if (reply) Msg::ShowMsgSucc("领取成功！");
                           Count();
                         }});
    });
    Every(*this, 0, 1, [this] { Count(); });
    OnlineGift::Ask({*this, [this](const Reply&) { Count(); }});
  }

 private:
  void Count() {
    const OnlineGiftBoxUIMono& panel = *Get<OnlineGiftBoxUIMono>();
    const int64_t left = OnlineGift::SecondsLeft();
    panel.Time->Set(UtilTool::GetTimeFormat(static_cast<int>(left), UtilTool::TimeType::分));
    panel.Box->SetActive(left > 0);
    panel.OpenBox->SetActive(left == 0);
  }
};
const RegisterComponent<OnlineGiftBoxUI> panel;

}  // namespace
