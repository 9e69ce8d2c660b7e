#include "host/FightRecords.h"

#include "engine/net/bytes.h"

namespace host {

namespace {

Stand::Place ReadPlace(ByteReader& reader) {
  Stand::Place place;
  for (int16_t& value : place) value = reader.I16();
  return place;
}

void ReadAction(ByteReader& reader, Stand& stand) {
  stand.skill = reader.U8();
  stand.step = reader.U8();
  stand.pitch = reader.U8();
  if (stand.Acts() == Stand::SuperJump)
    stand.target = ReadPlace(reader);
  else if (stand.HasStroke())
    stand.stroke = reader.U8();
  else if (stand.HasCharge())
    stand.charge = reader.U8();
}

}  // namespace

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
  for (auto& seat : record.seats) {
    if (!seat) continue;
    seat->place = ReadPlace(reader);
    for (uint8_t* const value : {&seat->gained, &seat->moveAngle, &seat->figureAngle, &seat->heading, &seat->state})
      *value = reader.U8();
    const int ink = flags.Number(NoInk);
    seat->noInk = ink == NoInk;
    seat->enemyInk = ink == EnemyInk;
    seat->fish = flags.Bit();
  }
  for (auto& seat : record.seats)
    if (seat && seat->Acts() != Stand::None) ReadAction(reader, *seat);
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
  const auto place = [&](const Stand::Place& values) { shorts.insert(shorts.end(), values.begin(), values.end()); };
  for (const DownSeat& seat : seats) bits.push_back(seat.there);
  for (const DownSeat& seat : seats) {
    if (!seat.there) continue;
    bits.push_back(seat.online);
    if (!seat.online) continue;
    const Stand& stand = seat.stand;
    shorts.push_back(seat.heard);
    for (const uint8_t value : {stand.moveAngle, stand.figureAngle, stand.heading, stand.state}) bytes.U8(value);
    for (const bool flag : {false, stand.noInk, stand.enemyInk, stand.fish}) bits.push_back(flag);
  }
  for (const DownSeat& seat : seats) {
    if (!seat.there) continue;
    const Stand& stand = seat.stand;
    if (seat.online) place(stand.place);
    bytes.U8(seat.health);
    if (seat.online && clock % 5 == 0) shorts.push_back(static_cast<int16_t>(seat.score));
    if (seat.online && stand.Acts() != Stand::None) {
      for (const uint8_t value : {stand.skill, stand.step, stand.pitch}) bytes.U8(value);
      if (stand.Acts() == Stand::SuperJump) place(stand.target);
      if (stand.HasStroke()) bytes.U8(stand.stroke);
      if (stand.HasCharge()) bytes.U8(stand.charge);
    }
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
