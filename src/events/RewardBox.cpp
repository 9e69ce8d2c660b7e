/*
 * Draws one goal as a chest, whose picture, glow and answer to a press follow from the goal's
 * state.
 */
#include "events/RewardBox.h"

#include "economy/GetItemUI.h"
#include "ui/OpenGift.h"

static const RegisterComponent<RewardBox> registered;

void RewardBox::Show(const Goal& goal, ClaimCall claim) {
  const ClaimState state = goal.Is();
  mClosed->SetShow(state != ClaimState::Claimed);
  mOpened->SetShow(state == ClaimState::Claimed);
  mGlow->SetActive(state == ClaimState::Ready);
  mNum->Set(std::to_string(goal.aim));
  // Keeps its own copy of the rewards, as the press comes long after this call.
  const auto look = [rewards = goal.rewards] { GetItemUI::Preview(rewards); };
  if (state == ClaimState::Ready)
    mClosed->BindClick([claim = std::move(claim), node = mClosed] { claim(OpenGift::On(node->Object())); });
  else
    mClosed->BindClick(look);
}
