/*
 * Turns red packets and their rules from raw data into values, and sends the requests about them.
 * Is works out a packet's state from the clock and its counts each time, so nothing has to be
 * updated when it opens.
 */
#include "events/newyear/RedPacket.h"

#include "data/ActivityRows.h"
#include "data/GameCache.h"
#include "net/ServerAPI.h"

// One call serves all requests; each caller names only the fields that its own request needs.
void RedPacket::Ask(Request tp, const Json& request, OnReply then) {
  ServerAPI::QHBOP(tp, request["cid"].Int(), request["bagId"].Int(), request["ct"], request["rnum"].Int(),
                   request["copies"].Int(), request["rType"].Int(), std::move(then));
}

RedPacket RedPacket::FromJson(const Json& entry) {
  return {.id = entry["id"].Int(),
          .sender = entry["sender"].Int(),
          .copies = entry["copies"].Int(),
          .taken = entry["num"].Int(),
          .value = entry["value"].Int(),
          .got = entry["getnum"].Int(),
          .opens = TimeAction::UnixTimeStampToDateTime(entry["stime"].Long()),
          .received = entry["isreceive"].Int() != 0,
          .from = entry["sname"].String(),
          .wish = entry["content"].String(),
          .luckiest = entry["mname"].String()};
}

RedPacket::State RedPacket::Is() const {
  if (TimeAction::GetCurSysTime() < opens) return State::Closed;
  // With 10 of 10 taken, a player who has a share sees Got on a player's packet, but Gone on one
  // of the event.
  const bool isGone = taken >= copies, isEvents = sender < 0;  // the event's tell then who was the luckiest
  // Received without any diamonds means he came too late: Gone, even if the counts still show
  // copies left.
  if (received && !(isGone && isEvents)) return got > 0 ? State::Got : State::Gone;
  return isGone ? State::Gone : State::Open;
}

RedPacketRules RedPacketRules::Now() {
  constexpr int Packets = 212;
  // The comma belongs to the mark, so that a row beginning with "620," does not match.
  constexpr std::string_view Mark = "62,";
  RedPacketRules rules;
  for (const ActivityCondition& row : GameCache::actConditions) {
    if (row.Type != Packets || !row.Param.starts_with(Mark)) continue;
    const auto fields = Split(row.Param, ",");
    // A missing field leaves the default, and one that is there gives at least 1.
    const auto read = [&](size_t index, int& value) {
      if (index < fields.size()) value = std::max(1, ToInt(fields[index]));
    };
    rules.condition = row.ID;
    rules.text = row.Dec;
    read(1, rules.item), read(2, rules.worth), read(3, rules.most), read(5, rules.fewest), read(6, rules.perDay);
    read(7, rules.grabsPerDay);
    // The first matching row decides; later ones are not read.
    break;
  }
  return rules;
}
