// A box that opens after some minutes of play: a panel of the welfare window.
#include "events/PanelHost.h"

#include "core/GameCache.h"
#include "core/UtilTool.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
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
      if (Left() > 0) return Msg::ShowMsgErr("累计时长不足！");
      Ask(Claim);
    });
    Every(*this, 0, 1, [this] { Count(); });
    Ask(WhenItOpens);
  }

 private:
  enum Request { WhenItOpens, Claim };
  static int64_t Left() {
    const int64_t now = TimeAction::GetTimestamp(TimeAction::DeviceTime()) / 1000;
    return std::max<int64_t>(0, GameCache::ActiveOnlineTimeLocal - now);
  }
  void Ask(Request request) {
    FightLinkUtil::Send("GetNewYearReward", Json::Of({{"tp", request}}), {*this, [this, request](const Reply& reply) {
                          if (!reply) return;
                          const int64_t now = TimeAction::GetTimestamp(TimeAction::DeviceTime()) / 1000;
                          GameCache::ActiveOnlineTimeLocal = now + reply["left"].Int();
                          if (request == Claim) Msg::ShowMsgSucc("领取成功！");
                          Count();
                        }});
  }
  void Count() {
    const OnlineGiftBoxUIMono& panel = *Get<OnlineGiftBoxUIMono>();
    const int64_t left = Left();
    panel.Time->Set(UtilTool::GetTimeFormat(static_cast<int>(left), UtilTool::TimeType::时));
    panel.Box->SetActive(left > 0);
    panel.OpenBox->SetActive(left == 0);
  }
};
const RegisterComponent<OnlineGiftBoxUI> panel;

}  // namespace
