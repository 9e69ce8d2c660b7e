#include "fight/link/ChickDownProtocol.h"

#include "fight/link/Queues.h"

void ChickDownProtocol::Pass(auto& queue) {
  queue(ServerClock), queue(hasSeats);
  if (!hasSeats) return;
  PassSeats(queue);
  Each([&](DownProtocolItem& item) {
    queue(item.isOnline);
    if (!item.isOnline) return void(item.PState = 0);
    queue(item.BackClientClock);
    bool isDead = item.Blood == 0;
    queue(isDead);
    item.PassStand(queue);
    item.PassForm(queue);
    queue(item.isDuQuan);
  });
  Each([&](DownProtocolItem& item) {
    if (item.isOnline) item.Pos.Pass(queue);
    queue(item.Blood);
    item.PassAttack(queue);
    item.PassKiller(queue);
  });
}

bool ChickDownProtocol::FromBytes(const GameObject& record, FightStyle) {
  QueueOut queue(record);
  Pass(queue);
  return !queue.IsShort();
}

GameObject::Ptr ChickDownProtocol::ToObject(FightStyle) const {
  constexpr QueueKeys Items{.booleans = "bs", .bytes = "bts", .shorts = "ss"};
  QueueIn queue(QueueIn::Of::Server), items(QueueIn::Of::Server);
  ChickDownProtocol(*this).Pass(queue);
  for (const uint8_t none : {0, 0}) items(none);  // neither how they stand nor changes
  const auto record = std::make_shared<GameObject>();
  queue.PutInto(*record);
  items.PutInto(*record, Items);
  return record;
}
