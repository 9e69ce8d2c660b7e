#include "fight/ChickUpProtocol.h"

#include "fight/link/Queues.h"

// Items aren't told here: one of the clients decides who gets them.
void ChickUpProtocol::Pass(auto& queue) {
  uint8_t confirmed = 0;
  bool changesItems = false;
  queue(UpClientClock), queue(confirmed), queue(changesItems);
  auto hits = static_cast<uint8_t>(hitDatas.size());
  queue(hits);
  hitDatas.resize(hits);
  PassSeats(queue);
  Each([&](UpProtocolItem& item) {
    item.Pos.Pass(queue);
    item.PassStand(queue);
    item.PassForm(queue);
    queue(item.isDuQuan);
  });
  Each([&](UpProtocolItem& item) { item.PassAttack(queue); });
  for (HitData& hit : hitDatas) hit.Pass(queue, true);
  queue(isClear);
}

Bytes ChickUpProtocol::ToRightAlignByteArray() const {
  sentClock = UpClientClock;
  QueueIn queue(QueueIn::Of::Client);
  ChickUpProtocol(*this).Pass(queue);
  return queue.ToJavaReverseBitBytes();
}

bool ChickUpProtocol::FromBytes(std::span<const uint8_t> bytes) {
  QueueOut queue(bytes);
  Pass(queue);
  return queue.IsAtEnd();
}
