/*
 * ClaimButton shows one of its four nodes at a time, according to how a reward stands. ClaimAll
 * works through a list of claims: TakeAll calls the first, then waits until Offer brings the list
 * anew, which it notices by `drawn` and the list's size.
 */
#include "ui/ClaimButton.h"

#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "ui/OpenGift.h"

static const RegisterComponent<ClaimButton> registered;
static const RegisterComponent<ClaimAll> all;

void ClaimButton::ShowOnly(const Ref<UIWrapper>& node) {
  for (const Ref<UIWrapper>& each : {mCanGetBtn, mGotoBtn, mHasGetBtn, mLocked}) each->SetShow(each == node);
}

void ClaimButton::Show(ClaimState state, ClaimCall claim, std::function<void()> go) {
  if (state == ClaimState::Going && !go) return ShowLocked("未达成");
  ShowOnly(state == ClaimState::Claimed ? mHasGetBtn : state == ClaimState::Ready ? mCanGetBtn : mGotoBtn);
  if (claim)
    mCanGetBtn->BindClick([claim = std::move(claim), node = mCanGetBtn] { claim(OpenGift::On(node->Object())); });
  mGotoBtn->BindClick(std::move(go));
}

void ClaimButton::ShowLocked(std::string_view why, std::function<void()> pressed) {
  mLocked->SetText(why);
  ShowOnly(mLocked);
  if (!pressed) return;
  mLocked->Object().GetOrAdd<Button>();
  mLocked->BindClick(std::move(pressed));
}

void ClaimAll::Offer(std::vector<std::function<void()>> claims) {
  ready = std::move(claims);
  ++drawn;
  // During a run it stays visible, even when one claim or none is left.
  Object().SetActive(isTaking || ready.size() > 1);
  Object().GetOrAdd<UIWrapper>()->BindClick([this] {
    if (!isTaking) Run(TakeAll());
  });
}

// The list is drawn anew after each. Where that doesn't come, something was refused. What is taken may make something
// else ready.
Routine ClaimAll::TakeAll() {
  constexpr double Patience = 3, ToSettle = 0.25;
  constexpr int Most = 4;  // times that the list doesn't become shorter
  isTaking = true;
  for (int stays = 0; !ready.empty() && stays < Most;) {
    const size_t before = ready.size();
    const double now = Time::Real();
    const int last = drawn;
    // Taken out of the list before it is called, since the claim may lead to Offer, which replaces
    // `ready` and would destroy the function while it runs.
    std::exchange(ready.front(), nullptr)();
    co_await Until([=, this] {
      const double passed = Time::Real() - now;
      // A shorter list ends the wait at once. One that was redrawn without getting shorter gets a
      // quarter of a second to settle, and no redraw at all is given up after three seconds.
      return ready.size() < before || (drawn != last && passed > ToSettle) || passed > Patience;
    });
    if (drawn == last) break;
    // Any progress resets the count, so only four rounds in a row without it end the run.
    stays = ready.size() < before ? 0 : stays + 1;
  }
  isTaking = false;
  // After a refusal the first entry is the emptied one, so the button hides until the next Offer.
  Object().SetActive(ready.size() > 1 && ready.front());
}
