/*
 * Reads and writes a battle royale's picture, held in two groups of queues: one for the clock and
 * the fighters, one under the keys of Items for the things. The Pass functions describe the layout
 * once for both directions, so the order of their calls is the format.
 */
#include "fight/link/ChickDownProtocol.h"

#include "data/GameCache.h"
#include "data/Item.h"
#include "fight/link/Queues.h"

namespace {

constexpr QueueKeys Items{.booleans = "bs", .bytes = "bts", .shorts = "ss"};

// What is missing is as the map has it. Nothing more is told of what isn't there.
void Pass(auto& queue, DTSItem& item) {
  queue(item.Effect), queue(item.Index), queue(item.Boxid), queue(item.Holder);
  // The item's own id isn't sent, so a freshly read one has none and is filled from the map's list
  // by its index. One being written has it and skips this.
  if (const auto known = GameCache::DTSItemList.find(item.Index); !item.ItemId) {
    if (known == GameCache::DTSItemList.end()) return;
    const DTSItem told = item;
    // The copy would overwrite what has just been read, so those fields are put back. The type
    // must be known before the lines below, as it decides which values follow.
    item = known->second;
    item.Effect = told.Effect, item.Boxid = told.Boxid, item.Holder = told.Holder;
  }
  if (item.ItemType == static_cast<int>(TbItemType::装备)) queue(item.Equiped);
  if (item.ItemType1 == static_cast<int>(TbItemSubType1::护甲)) queue(item.HP);
}

void Pass(auto& queue, std::vector<DTSItem>& items) {
  // Reading, the queue fills `count` and the list grows to it. Writing, the list stays as it is up
  // to 255 things.
  auto count = static_cast<uint8_t>(items.size());
  queue(count);
  items.resize(count);
  for (DTSItem& item : items) Pass(queue, item);
}

}  // namespace

void ChickDownProtocol::Pass(auto& queue) {
  queue(ServerClock), queue(hasSeats);
  if (!hasSeats) return;
  PassSeats(queue);
  // Who is online comes for all fighters first; the second round needs it, since the absent have
  // no position in the record.
  Each([&](DownProtocolItem& item) {
    if (PassOnline(queue, item)) queue(item.isDuQuan);
  });
  Each([&](DownProtocolItem& item) {
    if (item.isOnline) item.Pos.Pass(queue);
    queue(item.Blood);
    item.PassAttack(queue);
    item.PassKiller(queue);
  });
}

// A group of changes that comes again counts less than how its things stand now.
bool ChickDownProtocol::FromBytes(const GameObject& record, FightStyle) {
  QueueOut queue(record), items(record, Items);
  // The same object is filled by picture after picture, and the queue below only takes over what
  // this one holds.
  receiveDtsItemData.clear();
  ::Pass(items, receiveDtsItemData);
  uint8_t groups = 0;
  items(groups);
  // Stops as soon as the queue runs short, so a wrong number of groups doesn't run on. The changes
  // are read just to reach the next group; their clock is kept, once, to be confirmed.
  for (; groups > 0 && !items.IsShort(); --groups) {
    std::vector<DTSItem> changed;
    int16_t clock = 0;
    items(clock);
    if (!std::ranges::count(toSendServerClock, clock)) toSendServerClock.push_back(clock);
    ::Pass(items, changed);
  }
  std::erase_if(receiveDtsItemData, [](const DTSItem& item) { return !item.ItemId; });
  Pass(queue);
  return !queue.IsShort() && !items.IsShort();
}

GameObject::Ptr ChickDownProtocol::ToObject(FightStyle) const {
  QueueIn queue(QueueIn::Of::Server), items(QueueIn::Of::Server);
  // Pass takes its fields by reference for both directions and can't run on a constant object, so
  // a copy is written.
  ChickDownProtocol(*this).Pass(queue);
  std::vector<DTSItem> changed = receiveDtsItemData;
  ::Pass(items, changed);
  items(uint8_t{0});  // none that had to be confirmed
  const auto record = std::make_shared<GameObject>();
  queue.PutInto(*record);
  items.PutInto(*record, Items);
  return record;
}
