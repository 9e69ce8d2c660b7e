#include "fight/link/MightDownProtocol.h"

#include "data/FightRules.h"
#include "fight/link/Queues.h"

void MightDownProtocol::Pass(auto& queue, FightStyle style) {
  constexpr int ClocksBetweenScores = 5;
  queue(ServerClock);
  queue(hasSeats);
  if (!hasSeats) return;
  for (DownProtocolItem& item : PlayerAndRobots) queue(item.isThere);
  const auto each = [this](auto pass) {
    for (DownProtocolItem& item : PlayerAndRobots)
      if (item.isThere) pass(item);
  };
  each([&](DownProtocolItem& item) {
    queue(item.isOnline);
    if (!item.isOnline) return void(item.PState = 0);
    queue(item.BackClientClock);
    bool isDead = item.Blood == 0;  // told once more below
    queue(isDead);
    item.PassStand(queue);
    item.PassForm(queue);
  });
  each([&](DownProtocolItem& item) {
    if (item.isOnline) item.Pos.Pass(queue);
    queue(item.Blood);
    if (item.isOnline && ServerClock % ClocksBetweenScores == 0) {
      auto score = static_cast<int16_t>(item.AddScore);
      queue(score);
      item.AddScore = static_cast<uint16_t>(score);
    }
    item.PassAttack(queue);
    if (item.Blood > 0) {
      item.KillMeUserLoc = item.randomLivePoint = 0;
      item.KillMeSkillId = 0;
      item.randomWeaponId = 0;
      return;
    }
    queue(item.KillMeUserLoc);
    queue(item.KillMeSkillId);
    if (style == FightStyle::随机武器) queue(item.randomWeaponId);
    if (FightRules::Of(style).brawl) queue(item.randomLivePoint);
  });
}

bool MightDownProtocol::FromBytes(const GameObject& record, FightStyle style) {
  MightDownProtocol next = *this;
  QueueOut queue(record);
  next.Pass(queue, style);
  if (queue.IsShort()) return false;
  *this = std::move(next);
  return true;
}

GameObject::Ptr MightDownProtocol::ToObject(FightStyle style) const {
  QueueIn queue(QueueIn::Of::Server);
  MightDownProtocol(*this).Pass(queue, style);
  const auto record = std::make_shared<GameObject>();
  queue.PutInto(*record);
  return record;
}
