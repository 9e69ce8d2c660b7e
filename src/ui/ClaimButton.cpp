#include "ui/ClaimButton.h"

#include "engine/base/clock.h"

static const RegisterComponent<ClaimButton> registered;
static const RegisterComponent<ClaimAll> all;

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

void ClaimAll::Offer(std::vector<std::function<void()>> claims) {
  ready = std::move(claims);
  Object().SetActive(isTaking || ready.size() > 1);
  Object().GetOrAdd<UIWrapper>()->BindClick([this] {
    if (!isTaking) Run(TakeAll());
  });
}

// The list is drawn anew after each. Where that doesn't come, something was refused.
Routine ClaimAll::TakeAll() {
  constexpr double Patience = 3;
  isTaking = true;
  while (!ready.empty()) {
    const size_t before = ready.size();
    const double end = Time::Real() + Patience;
    std::exchange(ready.front(), nullptr)();
    co_await Until([=, this] { return ready.size() < before || Time::Real() > end; });
    if (ready.size() == before) break;
  }
  isTaking = false;
  Object().SetActive(ready.size() > 1 && ready.front());
}
