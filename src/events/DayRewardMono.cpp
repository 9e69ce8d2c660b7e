/*
 * Fills one calendar cell from a goal; while the goal is still going, neither mark is shown.
 */
#include "events/DayRewardMono.h"

static const RegisterComponent<DayRewardMono> registered;

void DayRewardMono::Fill(const Goal& goal, std::function<void()> press) {
  if (!goal.rewards.empty()) mItem->Refresh(goal.rewards[0]);
  mDay->Set(goal.text);
  mReady->SetActive(goal.Is() == ClaimState::Ready);
  mTaken->SetActive(goal.Is() == ClaimState::Claimed);
  mItem->BindClick(std::move(press));
}
