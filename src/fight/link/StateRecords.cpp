/*
 * Translates fighters between the floating values of the game and the small whole numbers of the
 * wire. Upwards, StandOf rounds each fighter, and ToBytes collects flags and numbers apart, then
 * puts the flags in front. Downwards, Read draws from several typed lists, each with its own
 * cursor, and StateOf turns the result back. Nothing in the data names a field, so the order of
 * the reads is the format: a read skipped or added shifts what follows in its list.
 */
#include "fight/link/StateRecords.h"

#include "engine/base/maths.h"
#include "engine/net/bytes.h"
#include "fight/link/ToldStand.h"

namespace {

// Headings go in steps of 3 degrees and turns in steps of 2, which gives 120 and 180 values, so
// both fit a byte and leave 255 free for Stands.
constexpr float PerMetre = 100, PerHeading = 1 / 3.0f, PerTurn = 0.5f;
constexpr uint8_t Stands = 255;
constexpr int FlatAim = 100;

constexpr int ToldInks = 2;  // the own ink is 0, an opponent's 1, none 2

// Wraps before it scales, and once more after rounding. With PerTurn, -90 becomes 270 and then
// 135, while 359.5 rounds to 180, which the remainder turns into 0.
uint8_t Angle(float degrees, float scale) {
  const float around = degrees - 360 * std::floor(degrees / 360);
  return static_cast<uint8_t>(static_cast<int>(std::lround(around * scale)) % static_cast<int>(360 * scale));
}

// Rounds to the nearest hundredth and stops at the ends of the range: 1.234 m becomes 123, and 400
// m becomes 32767 instead of wrapping round.
ToldStand::Place ToPlace(Vec3 place) {
  ToldStand::Place told;
  for (int i = 0; i < 3; ++i)
    told[static_cast<size_t>(i)] =
        static_cast<int16_t>(std::clamp(std::round(place[i] * PerMetre), -32767.0f, 32767.0f));
  return told;
}
Vec3 FromPlace(const ToldStand::Place& told) { return Vec3(told[0], told[1], told[2]) / PerMetre; }

// The values of one type, in their order.
template <class T>
class Stream {
 public:
  Stream(const GameObject& record, std::string_view key) : values(record.Get<std::vector<T>>(key)) {}
  int Next() {
    // Failure sticks and yields 0, so the reader can run on without a check at each value and ask
    // Failed once at the end.
    if (!values || at >= values->size()) return failed = true, 0;
    return (*values)[at++];
  }
  void Take(ToldStand::Place& place) {
    for (int16_t& value : place) value = static_cast<int16_t>(Next());
  }
  bool Failed() const { return failed; }

 private:
  // Borrowed, and null when there is no such list: then the first Next fails.
  const std::vector<T>* values;
  size_t at = 0;
  bool failed = false;
};

// A number above the last known value falls back to the enum's zero value instead of becoming one
// that no code handles.
template <class Value>
Value Known(int number, Value last) {
  return number <= static_cast<int>(last) ? static_cast<Value>(number) : Value{};
}

// Precision is lost here on purpose of the format: a heading of 100 degrees goes out as 33 and
// comes back as 99. Action and jump share a byte, so action 2 with jump 1 is 18.
ToldStand StandOf(const FighterState& state) {
  return {.place = ToPlace(state.place),
          .target = ToPlace(state.flyTo),
          .moveAngle = state.moveAngle < 0 ? Stands : Angle(static_cast<float>(state.moveAngle), PerTurn),
          .figureAngle = Angle(state.figureHeading, PerTurn),
          .heading = Angle(state.heading, PerHeading),
          .state = static_cast<uint8_t>(static_cast<int>(state.action) | static_cast<int>(state.jump) << 4),
          .noInk = state.ink == MsgInkLocation::空地,
          .enemyInk = state.ink == MsgInkLocation::敌方,
          .fish = state.form == SelfMode::墨鱼,
          .skill = static_cast<uint8_t>(state.skill),
          .step = static_cast<uint8_t>(state.step),
          .pitch = static_cast<uint8_t>(std::clamp(FlatAim + std::lround(state.pitch), 0L, 200L)),
          .stroke = static_cast<uint8_t>(std::clamp(state.stroke, 0, 255)),
          .charge = static_cast<uint8_t>(std::lround(std::clamp(state.charge, 0.0f, 1.0f) * 100))};
}

// Pitch counts only during an action: otherwise it was not sent, and its default of 0 would read
// as 100 degrees downwards.
FighterState StateOf(const ToldStand& stand) {
  return {.place = FromPlace(stand.place),
          .heading = static_cast<float>(stand.heading) / PerHeading,
          .figureHeading = static_cast<float>(stand.figureAngle) / PerTurn,
          .moveAngle = stand.moveAngle == Stands ? -90 : stand.moveAngle * 2,
          .form = stand.fish ? SelfMode::墨鱼 : SelfMode::人形,
          .ink = stand.noInk      ? MsgInkLocation::空地
                 : stand.enemyInk ? MsgInkLocation::敌方
                                  : MsgInkLocation::己方,
          .jump = Known(stand.state >> 4, SkyType::爬墙),
          .action = Known(stand.state & 15, SkillState::轰炸伤害),
          .step = stand.step,
          .skill = stand.skill,
          .pitch = stand.Acts() ? static_cast<float>(stand.pitch - FlatAim) : 0,
          .charge = static_cast<float>(stand.charge) / 100,
          .stroke = stand.stroke,
          .flyTo = FromPlace(stand.target)};
}

}  // namespace

Bytes UpRecord::ToBytes() const {
  ByteWriter bytes;
  BitWriter flags;
  // The value's type picks the width: one byte for a number, three 16-bit parts for a place.
  const auto tell = [&bytes](const auto& value) {
    if constexpr (std::is_same_v<decltype(value), const uint8_t&>)
      bytes.U8(value);
    else
      for (const int16_t part : value) bytes.I16(part);
  };
  bytes.U8(0);  // hits: they are told beside it, with what they cost
  bytes.I16(clock);
  std::vector<ToldStand> stands;
  // One bit for each place, taken or not, tells whose the entries are, as the stands behind it
  // hold no seat number.
  for (const auto& seat : std::span(seats).first(static_cast<size_t>(places))) {
    flags.Bit(seat.has_value());
    if (seat) stands.push_back(StandOf(*seat));
  }
  for (const ToldStand& stand : stands) {
    tell(stand.place);
    bytes.U8(0);  // points: beside it, too
    ToldStand::Usual(stand, tell);
    flags.Number(stand.noInk ? 2 : stand.enemyInk ? 1 : 0, ToldInks);
    flags.Bit(stand.fish);
  }
  // A second pass, because the extra values follow only after the usual part of all the fighters;
  // the action told there decides which of them come.
  for (const ToldStand& stand : stands)
    if (stand.Acts()) ToldStand::OfAction(stand, tell);
  flags.Bit(false);  // the screen was cleared: nobody asks
  ByteWriter record;
  // Tells how many bytes of flags come before the numbers begin.
  record.U8(static_cast<uint8_t>(flags.bytes.size()));
  record.Raw(flags.bytes);
  record.Raw(bytes.bytes);
  return record.bytes;
}

std::optional<DownRecord> DownRecord::Read(const GameObject& record, bool randomWeapons, bool brawl, int places) {
  Stream<bool> bits(record, "b");
  Stream<uint8_t> bytes(record, "ar");
  Stream<int16_t> shorts(record, "s");
  Stream<int32_t> times(record, "t");
  Stream<int16_t> deeds(record, "kd");  // kills, deaths
  DownRecord down;
  down.clock = static_cast<int16_t>(shorts.Next());
  // A false first bit gives nothing, and so does an empty list of bits.
  if (!bits.Next()) return {};
  const auto seats = std::span(down.seats).first(static_cast<size_t>(places));
  for (auto& seat : seats)
    if (bits.Next()) seat.emplace();
  std::array<ToldStand, std::tuple_size_v<decltype(down.seats)>> stands;
  const auto take = [&](auto& value) {
    if constexpr (std::is_same_v<decltype(value), uint8_t&>)
      value = static_cast<uint8_t>(bytes.Next());
    else
      shorts.Take(value);
  };
  for (size_t i = 0; i < seats.size(); ++i) {
    auto& seat = seats[i];
    // These three are there for empty seats as well, so they are read before the seat is skipped;
    // otherwise the next fighter would get them.
    const int time = times.Next(), kills = deeds.Next(), deaths = deeds.Next();
    if (!seat) continue;
    seat->kills = kills;
    seat->deaths = deaths;
    seat->online = bits.Next();
    if (!seat->online) continue;
    seat->time = time * 1e-3;
    seat->heard = static_cast<int16_t>(shorts.Next());
    ToldStand& stand = stands[i];
    ToldStand::Usual(stand, take);
    // Unused here, but it must be drawn, or the three flags behind it would shift by one.
    bits.Next();
    stand.noInk = bits.Next(), stand.enemyInk = bits.Next(), stand.fish = bits.Next();
  }
  for (size_t i = 0; i < seats.size(); ++i) {
    auto& seat = seats[i];
    if (!seat) continue;
    ToldStand& stand = stands[i];
    if (seat->online) take(stand.place);
    seat->health = bytes.Next();
    // Scores come only when the clock is a multiple of 5; in between the optional stays empty. The
    // cast restores large ones: 40000 arrives as -25536.
    if (seat->online && down.clock % 5 == 0) seat->score = static_cast<uint16_t>(shorts.Next());
    if (stand.Acts()) ToldStand::OfAction(stand, take);
    if (seat->online) seat->state = StateOf(stand);
    // What follows is sent only for the dead.
    if (seat->health > 0) continue;
    seat->killer = bytes.Next();
    seat->killedBy = shorts.Next();
    // Four bytes, the highest first: 0, 0, 1, 2 make 258. The shift is done unsigned so that a
    // high first byte can't overflow an int.
    if (randomWeapons)
      for (int i = 0; i < 4; ++i)
        seat->nextWeapon =
            static_cast<int>(static_cast<uint32_t>(seat->nextWeapon) << 8 | static_cast<uint32_t>(bytes.Next()));
    if (brawl) seat->relivePad = bytes.Next();
  }
  // Reads past the end have given zeros until here, so the whole picture is dropped rather than
  // shown half invented.
  if (bits.Failed() || bytes.Failed() || shorts.Failed() || times.Failed()) return {};
  return down;
}
