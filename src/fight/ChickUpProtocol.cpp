/*
 * Writes and reads a client's message through one Pass, so both directions keep the same order of
 * fields. When writing, the counts come from the vectors; when reading, the queue overwrites them
 * and the vectors are resized to fit. ToRightAlignByteArray works on a copy, since Pass may change
 * what it handles, and notes the clock in sentClock.
 */
#include "fight/ChickUpProtocol.h"

#include "data/GameCache.h"
#include "data/Item.h"
#include "fight/link/Queues.h"

void ChickUpProtocol::Pass(auto& queue) {
  queue(UpClientClock);
  // The count travels as one byte, so it can stand for at most 255 entries.
  auto confirmed = static_cast<uint8_t>(toSendServerClock.size());
  queue(confirmed);
  toSendServerClock.resize(confirmed);
  for (int16_t& clock : toSendServerClock) queue(clock);
  bool changesItems = !DtsChangeItem.empty();
  queue(changesItems);
  if (changesItems) {
    auto changes = static_cast<uint8_t>(DtsChangeItem.size());
    queue(changes);
    DtsChangeItem.resize(changes);
    for (DTSItem& item : DtsChangeItem) {
      queue(item.Index), queue(item.Effect), queue(item.Holder), queue(item.Boxid);
      // Equiped is present only for items of this type. Index has to be passed first, and both
      // ends need the same item table, or all that follows is read from the wrong place.
      const auto known = GameCache::DTSItemList.find(item.Index);
      if (known != GameCache::DTSItemList.end() && known->second.ItemType == static_cast<int>(TbItemType::装备))
        queue(item.Equiped);
    }
  }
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
  // Bytes left over mean that the layout didn't fit, and the message counts as unread.
  return queue.IsAtEnd();
}
