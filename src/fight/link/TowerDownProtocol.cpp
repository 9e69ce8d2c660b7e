/*
 * Reads and writes the tower push picture through one list of fields, Pass. FromBytes hands it a
 * queue that fills the fields, ToObject one that collects them, so both directions keep the same
 * order.
 */
#include "fight/link/TowerDownProtocol.h"

#include "fight/link/Queues.h"

namespace {
constexpr QueueKeys Keys{.bytes = "TowerDataForward"};
}

void TowerDownProtocol::Pass(auto& queue) {
  queue(ServerClock);
  for (HomeData& home : Homes) queue(home.Blood), queue(home.Energy);
  queue(Cannon.SitUserLoc), queue(Cannon.TurnToMonsterLoc), queue(Cannon.IsCharge), queue(Cannon.IsAttack);
  // These flags go ahead of the towers' other values because the last loop needs them: a place to
  // shoot at is there only for a tower that attacks.
  for (auto& side : Guards)
    for (GuardData& guard : side) queue(guard.IsAttack);
  PassSeats(queue);
  Each([&](DownProtocolItem& item) {
    item.isOnline = true;  // of others it doesn't tell
    PassForm(queue, item);
  });
  Each([&](DownProtocolItem& item) {
    item.Pos.Pass(queue);
    queue(item.Blood);
    item.PassScore(queue);
    item.PassAttack(queue);
    item.PassKiller(queue);
  });
  for (auto& side : Guards)
    for (GuardData& guard : side) {
      queue(guard.Blood);
      if (guard.IsAttack) guard.AttackPos.Pass(queue);
    }
}

bool TowerDownProtocol::FromBytes(const GameObject& record, FightStyle) {
  QueueOut queue(record, Keys);
  Pass(queue);
  return !queue.IsShort();
}

// Works on a copy, since Pass takes fields by reference and also sets isOnline.
GameObject::Ptr TowerDownProtocol::ToObject(FightStyle) const {
  QueueIn queue(QueueIn::Of::Server);
  TowerDownProtocol(*this).Pass(queue);
  const auto record = std::make_shared<GameObject>();
  queue.PutInto(*record, Keys);
  return record;
}
