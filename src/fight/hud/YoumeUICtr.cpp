/*
 * Joins and leaves a side's voice channel through the service, if one is set. Presses, lost focus
 * and the fight's end lead to the join and leave methods; these pass through Set, which keeps
 * `joined`, the button's look and MacState in step.
 */
#include "fight/hud/YoumeUICtr.h"

#include "data/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/device/window.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FinishUI.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<YoumeUICtr> registered;

std::string YoumeUICtr::Channel() {
  const auto own = GameCache::RoomInfo->GetSelfInfo();
  // The side is one digit behind the room's number: in room 12 the left side gets "121", the
  // others, and who has no seat, "120".
  return Format("{}{}", GameCache::RoomInfo->grid, own && own->IsLeftGroup ? 1 : 0);
}

void YoumeUICtr::OnStarted() {
  Object().SetActive(LiveVoice::service && !GameCache::RoomInfo->Rules().brawl);
  Object().GetOrAdd<UIWrapper>()->BindClick([this] { YoumeTalkInit(); });
}

void YoumeUICtr::YoumeTalkInit() { joined ? OnClickButtonLeave() : OnClickButtonJoin(); }

void YoumeUICtr::OnClickButtonJoin() {
  if (!joined && LiveVoice::service) Set(LiveVoice::service->Join(std::to_string(Role::OwnId()), Channel()));
}

void YoumeUICtr::OnClickButtonLeave() {
  if (!joined || !LiveVoice::service) return;
  LiveVoice::service->Leave();
  Set(false);
}

void YoumeUICtr::OnClickButtonReturn() { OnClickButtonLeave(); }

// Nobody listens on after the fight, while its result is shown.
void YoumeUICtr::OnFrame() {
  const bool isOver = FinishUI::Instance || ScenesManager::SGameStaue() == GameStaue::结束;
  // Asked again every frame, which costs little, as leaving returns at once when not joined.
  if (isOver || !Window::HasFocus()) OnClickButtonLeave();
}

void YoumeUICtr::OnDestroyed() {
  // Set is passed by here, so the button isn't touched and no event is raised while the object
  // goes away.
  if (joined && LiveVoice::service) LiveVoice::service->Leave();
}

void YoumeUICtr::Set(bool connected) {
  // After a press this is what Join returned, so a failed join shows as offline.
  joined = connected;
  constexpr Colour On = Colour::Bytes(165, 227, 145), Off = Colour::Bytes(244, 115, 115), Open(1, 0.25f, 0.25f, 1);
  UIWrapper& button = *Object().GetOrAdd<UIWrapper>();
  if (Object().Find("Text")) {
    button["Text"]->SetText(joined ? "在线" : "离线");
    button["Text"]->SetTextColor(joined ? On : Off);
  }
  if (Object().Find("Icon"))
    button["Icon"]->SetImageColor(joined && LiveVoice::service->CanBeHeard() ? Open : Colour(1, 1, 1, 1));
  MacState(joined);
}
