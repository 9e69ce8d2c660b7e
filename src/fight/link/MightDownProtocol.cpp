/*
 * Carries the server's record of a fight to and from a GameObject. One Pass names the fields for
 * both ways: QueueOut fills them from a record, QueueIn collects them for one. The style decides
 * which class Make builds and which fields a fighter without blood adds.
 */
#include "fight/link/MightDownProtocol.h"

#include "data/FightRules.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "fight/link/ChickDownProtocol.h"
#include "fight/link/Queues.h"
#include "fight/link/TowerDownProtocol.h"

int DownProtocolItem::KillMeUserId() const {
  const RoomInfo::Seat killer = GameCache::RoomInfo->GetRoomUserByLoc(KillMeUserLoc, RoomInfo::InFight);
  return killer ? killer->gid : 0;
}

void MightDownProtocol::Pass(auto& queue, FightStyle style) {
  constexpr int ClocksBetweenScores = 5;
  queue(ServerClock);
  queue(hasSeats);
  if (!hasSeats) return;
  PassSeats(queue);
  // All online flags come before the first fighter's values, as they decide which of those follow.
  Each([&](DownProtocolItem& item) { PassOnline(queue, item); });
  Each([&](DownProtocolItem& item) {
    if (item.isOnline) item.Pos.Pass(queue);
    queue(item.Blood);
    // Scores come at clocks such as 10 and 15 only, so the clock has to be passed first.
    if (item.isOnline && ServerClock % ClocksBetweenScores == 0) item.PassScore(queue);
    item.PassAttack(queue);
    item.PassKiller(queue);
    if (item.Blood == 0 && style == FightStyle::随机武器) queue(item.randomWeaponId);
    if (item.Blood == 0 && FightRules::Of(style).brawl) queue(item.randomLivePoint);
  });
}

std::unique_ptr<MightDownProtocol> MightDownProtocol::Make(FightStyle style) {
  if (style == FightStyle::推塔) return std::make_unique<TowerDownProtocol>();
  if (style == FightStyle::大逃杀) return std::make_unique<ChickDownProtocol>();
  return std::make_unique<MightDownProtocol>();
}

bool MightDownProtocol::FromBytes(const GameObject& record, FightStyle style) {
  QueueOut queue(record);
  Pass(queue, style);
  return !queue.IsShort();
}

GameObject::Ptr MightDownProtocol::ToObject(FightStyle style) const {
  QueueIn queue(QueueIn::Of::Server);
  // Pass can change fields, so it works on a copy.
  MightDownProtocol(*this).Pass(queue, style);
  const auto record = std::make_shared<GameObject>();
  queue.PutInto(*record);
  return record;
}
