/*
 * Joins and leaves a live voice channel for one side of a room: a press toggles, and the object's
 * end leaves. The flag joined carries the state between the two, and Set keeps the flag, the label
 * and MacState in step.
 */
#include "social/voice/YoumeUICtr.h"

#include "core/GameCache.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<YoumeUICtr> registered;

std::string YoumeUICtr::Channel() {
  // Grid 57 gives "571" for the left group and "570" for the other one, or when the own entry is
  // missing.
  const auto own = GameCache::RoomInfo->GetSelfInfo();
  return Format("{}{}", GameCache::RoomInfo->grid, own && own->IsLeftGroup ? 1 : 0);
}

void YoumeUICtr::OnStarted() {
  Object().SetActive(LiveVoice::service != nullptr);
  Object().GetOrAdd<UIWrapper>()->BindClick([this] { YoumeTalkInit(); });
}

void YoumeUICtr::YoumeTalkInit() {
  if (!LiveVoice::service) return;
  if (joined) LiveVoice::service->Leave();
  // A press while joined stops at the first operand, so Join isn't called; a Join that fails
  // leaves the state offline.
  Set(!joined && LiveVoice::service->Join(std::to_string(Role::OwnId()), Channel()));
}

// Nobody listens on after the fight.
void YoumeUICtr::OnDestroyed() {
  if (joined && LiveVoice::service) LiveVoice::service->Leave();
}

void YoumeUICtr::Set(bool connected) {
  joined = connected;
  if (Object().Find("Text")) (*Object().GetOrAdd<UIWrapper>())["Text"]->SetText(joined ? "在线" : "离线");
  MacState(joined);
}
