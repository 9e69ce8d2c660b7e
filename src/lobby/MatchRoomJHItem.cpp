/*
 * Shows a gesture with its state of ownership and, on a press, leads to buying, to renewing or to
 * performing it. Owned is the common test behind the display, the press and the order in All. A
 * usable gesture goes to the square if there is one, otherwise through the checks for pause and
 * partner to the server.
 */
#include "lobby/MatchRoomJHItem.h"

#include "core/SystemTime.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/ShopRows.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "lobby/city/SquareFriends.h"
#include "lobby/walk/MatchRoomOtherPlayerManager.h"
#include "lobby/walk/MatchRoomPlayerManager.h"
#include "net/ServerAPI.h"
#include "net/SocketLogic.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

static const RegisterComponent<MatchRoomJHItem> registered;

static const RoleItem* Owned(const Item& item) {
  const RoleItem* const owned = GameCache::GameUserInfo->FindItem(item.ID);
  // An entry with a count of zero is treated as not owned, so callers need only test for null.
  return owned && owned->num > 0 ? owned : nullptr;
}

// Whoever is near enough and has nothing to do; null when there is nobody.
static Ref<MatchRoomPlayer> Partner(const MatchRoomPlayer& self) {
  constexpr float Reach = 5;
  Ref<MatchRoomPlayer> nearest;
  // Starting at Reach makes it the limit as well: with others at 6, 3 and 4 the one at 3 wins, and
  // one at exactly 5 is too far.
  float least = Reach;
  for (const auto& other : MatchRoomOtherPlayerManager::RoomOtherPlayers) {
    if (!other || other->IsAnimation()) continue;
    const float way = glm::distance(other->Position(), self.Position());
    if (way < least) least = way, nearest = other;
  }
  return nearest;
}

void MatchRoomJHItem::Show(const Item& item) {
  // Only the address is kept, so the item must outlive the button's use of it.
  jhItem = &item;
  const RoleItem* const owned = Owned(item);
  NameText->Set(item.Name);
  jhIcon->SetSprite(UIService::GetUISprite(ArtUrl(item.Icon)));
  NoBuyUI->SetShow(!owned);
  DatedUI->SetShow(owned && owned->Expired(SystemTime::syncTimeSecond()));
  UIItem().BindClick([this] { JHOnClick(); });
}

void MatchRoomJHItem::JHOnClick() const {
  // Asked again at the press, since the item may have been bought or have run out since Show.
  const RoleItem* const owned = Owned(*jhItem);
  if (!owned) return Screens::Open("TishiBuyUI", jhItem->ID);
  if (owned->Expired(SystemTime::syncTimeSecond())) return Screens::Open("XufeiUI", jhItem->ID);
  SendJHToServer(*jhItem);
}

std::vector<const Item*> MatchRoomJHItem::All(TbItemSubType2 kind) {
  std::vector<const Item*> gestures;
  for (const Item& item : GameCache::Items)
    if (item.Subtype2 == static_cast<int>(kind)) gestures.push_back(&item);
  std::ranges::sort(gestures, {}, [](const Item* item) {
    const RoleItem* const owned = Owned(*item);
    // Rank 0 is usable, 1 has run out, 2 isn't owned; the ID decides within a rank. Unowned 7,
    // usable 9 and expired 4 become 9, 4, 7.
    return std::pair(!owned ? 2 : owned->Expired(SystemTime::syncTimeSecond()) ? 1 : 0, item->ID);
  });
  return gestures;
}

void MatchRoomJHItem::SendJHToServer(const Item& item) {
  if (const Ref<SquareFriends> square = SquareFriends::Instance) return square->Dance(item);
  const Ref<MatchRoomPlayerManager> self = MatchRoomPlayerManager::Instance;
  if (!self) return;
  if (Time::Now() < NextCanClickTime) return Msg::Show("操作频繁");
  // Gesture 12 by role 34 gives "12:34", and with partner 56 "12:34,56".
  std::string message = Format("{}:{}", item.ID, Role::OwnId());
  if (item.Subtype2 == static_cast<int>(TbItemSubType2::单人交互)) {
    if (self->IsAnimation()) return;
  } else {
    const Ref<MatchRoomPlayer> partner = Partner(*self);
    if (!partner) return Msg::Show("附近无人可互动");
    message += Format(",{}", partner->RoldID);
  }
  constexpr double GesturePause = 3;
  // The pause is shared by all the buttons and starts only here, so a press that found no partner
  // doesn't cost one.
  NextCanClickTime = Time::Now() + GesturePause;
  ServerAPI::JHOp(message);
}
