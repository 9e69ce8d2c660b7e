/*
 * Unpacks a client's bytes into a ClientRecord and packs the seats of a fight into the picture
 * object. Neither format names its fields, so the order of the reads and writes is the format
 * itself. ToldStand::Usual and ToldStand::OfAction visit the fields in both directions, and the
 * lambdas "take" and "tell" read or write each one.
 */
#include "host/FightRecords.h"

#include "engine/net/bytes.h"

namespace host {

// places must not exceed MostSeats. Seats beyond it stay empty.
std::optional<ClientRecord> ClientRecord::Read(std::span<const uint8_t> bytes, int places) {
  constexpr int EnemyInk = 1, NoInk = 2;
  constexpr size_t HitSize = 11;  // told once more beside the record, with what they cost
  ByteReader reader(bytes);
  BitReader flags(reader.Raw(reader.U8()));  // they stand before the bytes
  ClientRecord record;
  const size_t hits = reader.U8();
  record.clock = reader.I16();
  for (auto& seat : std::span(record.seats).first(static_cast<size_t>(places)))
    if (flags.Bit()) seat.emplace();
  const auto take = [&reader](auto& value) {
    if constexpr (std::is_same_v<decltype(value), uint8_t&>)
      value = reader.U8();
    else
      for (int16_t& part : value) part = reader.I16();
  };
  for (auto& seat : record.seats) {
    if (!seat) continue;
    take(seat->place);
    reader.U8();  // points: told once more beside the record
    ToldStand::Usual(*seat, take);
    const int ink = flags.Number(NoInk);
    seat->noInk = ink == NoInk;
    seat->enemyInk = ink == EnemyInk;
    seat->fish = flags.Bit();
  }
  // The action fields of all seats come after the usual fields of all seats, so the two loops
  // can't be merged.
  for (auto& seat : record.seats)
    if (seat && seat->Acts()) ToldStand::OfAction(*seat, take);
  // Three hits are 33 bytes. They must be skipped, or the check for leftover bytes would refuse
  // the record.
  reader.Raw(hits * HitSize);
  flags.Bit();  // the screen was cleared
  if (reader.Failed() || flags.Failed() || reader.Left() > 0) return std::nullopt;
  return record;
}

GameObject::Ptr PictureOf(int16_t clock, int style, std::span<const DownSeat> seats) {
  constexpr int RandomWeapons = 2, BrawlForTime = 3, BrawlForKills = 4;
  std::vector<bool> bits{true};
  std::vector<int16_t> shorts{clock};
  ByteWriter bytes;
  const auto tell = [&](const auto& value) {
    if constexpr (std::is_same_v<decltype(value), const uint8_t&>)
      bytes.U8(value);
    else
      shorts.insert(shorts.end(), value.begin(), value.end());
  };
  for (const DownSeat& seat : seats) bits.push_back(seat.there);
  for (const DownSeat& seat : seats) {
    if (!seat.there) continue;
    bits.push_back(seat.online);
    if (!seat.online) continue;
    const ToldStand& stand = seat.stand;
    shorts.push_back(seat.heard);
    ToldStand::Usual(stand, tell);
    // The first flag is constant and keeps the other three in their places.
    for (const bool flag : {false, stand.noInk, stand.enemyInk, stand.fish}) bits.push_back(flag);
  }
  for (const DownSeat& seat : seats) {
    if (!seat.there) continue;
    const ToldStand& stand = seat.stand;
    if (seat.online) tell(stand.place);
    bytes.U8(seat.health);
    // Clock 10 carries scores, clock 11 doesn't. A score of 40000 travels as -25536, the same 16
    // bits.
    if (seat.online && clock % 5 == 0) shorts.push_back(static_cast<int16_t>(seat.score));
    if (seat.online && stand.Acts()) ToldStand::OfAction(stand, tell);
    if (seat.health > 0) continue;
    bytes.U8(seat.killer);
    shorts.push_back(seat.killedBy);
    if (style == RandomWeapons) bytes.I32(seat.nextWeapon);
    if (style == BrawlForTime || style == BrawlForKills) bytes.U8(seat.relivePad);
  }
  const auto record = std::make_shared<GameObject>();
  record->Put("b", bits).Put("ar", bytes.bytes).Put("s", shorts);
  return record;
}

}  // namespace host
