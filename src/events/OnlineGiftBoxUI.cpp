/*
 * Shows the time left and switches between closed and open box. A timer calls Count each second,
 * and so do the replies to Ask and Claim; Count reads OnlineGift and leaves the change to the open
 * box to WaitOpen.
 */
#include "events/OnlineGiftBoxUI.h"

#include "core/UtilTool.h"
#include "engine/ui/widgets.h"
#include "events/OnlineGift.h"
#include "ui/Msg.h"
#include "ui/OpenGift.h"
#include "ui/Screens.h"

static const RegisterComponent<OnlineGiftBoxUIMono> view;
static const Screens::Is screen("OnlineGiftBoxUI", [](int) { OnlineGiftBoxUI::Show(); });

void OnlineGiftBoxUI::Show() { Open("onlinegiftboxui", {}, {.once = true}); }

void OnlineGiftBoxUI::OnStarted() {
  View->CloseBtn->BindClick([this] { Close(); });
  View->Btn->BindClick([this] {
    if (OnlineGift::SecondsLeft() > 0) return Msg::ShowMsgErr("累计时长不足！");
    // Prepared before the request goes out, and handed the reply whether it succeeded or not.
    const OnReply sparks = OpenGift::On(View->OpenBox);
    OnlineGift::Claim({*this, [this, sparks](const Reply& reply) {
                         sparks(reply);
                         if (reply) Msg::ShowMsgSucc("领取成功！"), OnlineGift::KeepTime();
                         // OnlineGift has stored the next opening by now, so the box closes
                         // without waiting for the timer.
                         Count();
                       }});
  });
  Every(*this, 0, 1, [this] { Count(); });
  OnlineGift::Ask({*this, [this](const Reply&) { Count(); }});
  OpenAnimation();
}

void OnlineGiftBoxUI::Count() {
  const int64_t left = OnlineGift::SecondsLeft();
  View->Time->Set(UtilTool::GetTimeFormat(static_cast<int>(left), UtilTool::TimeType::分));
  if (std::exchange(isOpen, left == 0) == isOpen) return;
  if (isOpen) return WaitOpen();
  // Closing shows at once; opening waits in WaitOpen.
  View->Box->SetActive(true);
  View->NoImg->SetActive(true);
  View->OpenBox->SetActive(false);
}

// Its end can be read before the lid goes up.
void OnlineGiftBoxUI::WaitOpen() {
  After(0.36, [this] {
    // isOpen is read when the delay ends, so a box that closed again meanwhile isn't shown open.
    View->Box->SetActive(!isOpen);
    View->NoImg->SetActive(!isOpen);
    View->OpenBox->SetActive(isOpen);
  });
}
