#include "ui/ClaimButton.h"

static const RegisterComponent<ClaimButton> registered;

void ClaimButton::ShowOnly(const Ref<UIWrapper>& node) {
  for (const Ref<UIWrapper>& each : {mGetBtn, mGotoBtn, mHasGetBtn, mLocked}) each->SetShow(each == node);
}

void ClaimButton::Show(ClaimState state, std::function<void()> claim, std::function<void()> go) {
  if (state == ClaimState::Going && !go) return ShowLocked("未达成");
  ShowOnly(state == ClaimState::Claimed ? mHasGetBtn : state == ClaimState::Ready ? mGetBtn : mGotoBtn);
  mGetBtn->BindClick(std::move(claim));
  mGotoBtn->BindClick(std::move(go));
}

void ClaimButton::ShowLocked(std::string_view why) {
  mLocked->SetText(why);
  ShowOnly(mLocked);
}
