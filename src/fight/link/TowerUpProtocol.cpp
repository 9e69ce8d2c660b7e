/*
 * Packs and unpacks a client's tower push record with one shared list of fields, Pass, whose order
 * is the format in both directions.
 */
#include "fight/link/TowerUpProtocol.h"

#include "fight/link/Queues.h"

void TowerUpProtocol::Pass(auto& queue) {
  // The counts lead, because a reader must size both lists before the loops below can fill them.
  // For a writer with up to 255 entries in each, resizing changes nothing.
  auto hits = static_cast<uint8_t>(hitDatas.size()), guardHits = static_cast<uint8_t>(GuardHitDatas.size());
  queue(hits), queue(guardHits);
  hitDatas.resize(hits);
  GuardHitDatas.resize(guardHits);
  queue(UpClientClock);
  PassSeats(queue);
  Each([&](UpProtocolItem& item) {
    item.Pos.Pass(queue);
    item.PassStand(queue);
  });
  for (HitData& hit : hitDatas) hit.Pass(queue);
  for (GuardHitData& hit : GuardHitDatas) queue(hit.MonsterLoc), queue(hit.UserLoc);
  Each([&](UpProtocolItem& item) { item.PassAttack(queue); });
}

Bytes TowerUpProtocol::ToRightAlignByteArray() const {
  QueueIn queue(QueueIn::Of::Client);
  TowerUpProtocol(*this).Pass(queue);
  return queue.ToJavaReverseBitBytes();
}

bool TowerUpProtocol::FromBytes(std::span<const uint8_t> bytes) {
  QueueOut queue(bytes);
  Pass(queue);
  return queue.IsAtEnd();
}
