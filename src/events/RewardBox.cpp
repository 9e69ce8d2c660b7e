#include "events/RewardBox.h"

#include "economy/GetItemUI.h"
#include "ui/Msg.h"

static const RegisterComponent<RewardBox> registered;

void RewardBox::Show(const Goal& goal, std::function<void()> claim) {
  const ClaimState state = goal.Is();
  mClosed->SetShow(state != ClaimState::Claimed);
  mOpened->SetShow(state == ClaimState::Claimed);
  mGlow->SetActive(state == ClaimState::Ready);
  mNum->Set(std::to_string(goal.aim));
  const auto look = [rewards = goal.rewards] { GetItemUI::Preview(rewards); };
  mOpened->BindClick([] { Msg::ShowMsgErr("已领取该奖励！"); });
  if (state == ClaimState::Ready)
    mClosed->BindClick(std::move(claim));
  else
    mClosed->BindClick(look);
}
