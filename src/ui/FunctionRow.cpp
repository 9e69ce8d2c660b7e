/*
 * Gathers the buttons below it once, at the start, and from then on shows or hides them as their
 * IsOpen answers. Changes of the role or of activities call ResetBtnPos, and so does a timer. With
 * `slots` set it also moves the open ones together; otherwise positions are left alone.
 */
#include "ui/FunctionRow.h"

#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "ui/FunctionButton.h"
#include "ui/UIService.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<FunctionRow> registered;

void FunctionRow::OnStarted() {
  constexpr double LookAgain = 5;  // events begin and end by the clock
  for (const Ref<FunctionButton>& button : Object().AllBelow<FunctionButton>()) {
    // Climbs to the direct child of the row, so that hiding a button also hides the frame around
    // it.
    Ref<SceneObject> holder = button->Object();
    while (holder != Object() && holder->Parent() != Object()) holder = holder->Parent();
    // With slots given, a button whose holder isn't among them is left out entirely: neither bound
    // nor hidden here.
    if (!slots.empty() && std::ranges::find(slots, holder) == slots.end()) continue;
    entries.push_back({button, holder});
    // Places follow the order in which the buttons were found, not the order in `slots`.
    if (!slots.empty()) places.push_back(holder->LocalPosition());
  }
  for (const auto& [button, holder] : entries) {
    UIWrapper& node = *button->Object().GetOrAdd<UIWrapper>();
    node.BindClick([button = button] { button->Open(); });
    const FunctionOpenData* const rule = GameCache::functionOpenDataList.Find(static_cast<int>(button->function));
    // The function's picture goes first; the button's own is used when there is no rule or the
    // rule has no icon.
    const std::string icon = rule && rule->Icon ? ArtUrl(rule->Icon) : button->icon;
    if (!icon.empty()) node["Icon"]->SetSprite(UIService::GetUISprite(icon));
  }
  const auto refresh = [this](const auto&...) { ResetBtnPos(); };
  GameDelegateMgr::RegRoleInfoChange(*this, refresh);
  GameDelegateMgr::RegActivityTimeChange(*this, refresh);
  GameDelegateMgr::RegActivityChange(*this, refresh);
  GameDelegateMgr::RegCommonActivityChange(*this, refresh);
  Every(*this, LookAgain, LookAgain, refresh);
  ResetBtnPos();
}

void FunctionRow::ResetBtnPos() {
  size_t taken = 0;
  for (const auto& [button, holder] : entries) {
    const bool isOpen = button->IsOpen();
    holder->SetActive(isOpen);
    // With places A, B, C and the second button closed, the first stays at A and the third moves
    // to B. Each entry brought one place, so `taken` can't run past the end.
    if (isOpen && !places.empty()) holder->SetLocalPosition(places[taken++]);
  }
}
