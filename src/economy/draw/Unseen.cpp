/*
 * Holds back what a draw brings: after Await, Come adds gains to the awaiting object instead of
 * opening GetItemUI, until Forget or ShowRest ends it.
 */
#include "economy/draw/Unseen.h"

#include "economy/GetItemUI.h"

void Unseen::Await() {
  gains.clear();
  awaiting = this;
}

void Unseen::Forget() {
  gains.clear();
  if (awaiting == this) awaiting = nullptr;
}

void Unseen::ShowRest(std::function<void()> then) {
  // Taken out first, because Forget clears the list.
  const std::vector<RoleItem> rest = std::exchange(gains, {});
  Forget();
  if (!rest.empty()) return GetItemUI::Show(rest, std::move(then));
  if (then) then();
}

void Unseen::Come(const std::vector<RoleItem>& gains) {
  if (!awaiting) return GetItemUI::Show(gains);
  awaiting->gains.insert(awaiting->gains.end(), gains.begin(), gains.end());
}
