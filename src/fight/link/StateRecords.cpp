#include "fight/link/StateRecords.h"

#include "engine/base/maths.h"
#include "engine/net/bytes.h"
#include "fight/link/ToldSkills.h"

namespace {

constexpr float PerMetre = 100, PerHeading = 1 / 3.0f, PerTurn = 0.5f;
constexpr uint8_t Stands = 255;
constexpr int FlatAim = 100;

// The own ink is 0, an opponent's 1, none 2.
constexpr int ToldInks = 2;
int NumberOf(MsgInkLocation ink) { return ink == MsgInkLocation::空地 ? 2 : ink == MsgInkLocation::敌方 ? 1 : 0; }

uint8_t Angle(float degrees, float scale) {
  const float around = degrees - 360 * std::floor(degrees / 360);
  return static_cast<uint8_t>(static_cast<int>(std::lround(around * scale)) % static_cast<int>(360 * scale));
}

void WritePlace(ByteWriter& bytes, Vec3 place) {
  for (int i = 0; i < 3; ++i)
    bytes.I16(static_cast<int16_t>(std::clamp(std::round(place[i] * PerMetre), -32767.0f, 32767.0f)));
}

// The values of one type, in their order.
template <class T>
class Stream {
 public:
  Stream(const GameObject& record, std::string_view key) : values(record.Get<std::vector<T>>(key)) {}
  int Next() {
    if (!values || at >= values->size()) return failed = true, 0;
    return (*values)[at++];
  }
  Vec3 Place() {
    const int x = Next(), y = Next(), z = Next();
    return Vec3(x, y, z) / PerMetre;
  }
  bool Failed() const { return failed; }

 private:
  const std::vector<T>* values;
  size_t at = 0;
  bool failed = false;
};

template <class Value>
Value Known(int number, Value last) {
  return number <= static_cast<int>(last) ? static_cast<Value>(number) : Value{};
}

}  // namespace

Bytes UpRecord::ToBytes() const {
  ByteWriter bytes;
  BitWriter flags;
  bytes.U8(0);  // hits: they are told beside it, with what they cost
  bytes.I16(clock);
  for (const auto& seat : std::span(seats).first(static_cast<size_t>(places))) flags.Bit(seat.has_value());
  for (const auto& seat : seats) {
    if (!seat) continue;
    WritePlace(bytes, seat->place);
    bytes.U8(0);  // points: beside it, too
    bytes.U8(seat->moveAngle < 0 ? Stands : Angle(static_cast<float>(seat->moveAngle), PerTurn));
    bytes.U8(Angle(seat->figureHeading, PerTurn));
    bytes.U8(Angle(seat->heading, PerHeading));
    bytes.U8(static_cast<uint8_t>(static_cast<int>(seat->action) | static_cast<int>(seat->jump) << 4));
    flags.Number(NumberOf(seat->ink), ToldInks);
    flags.Bit(seat->form == SelfMode::墨鱼);
  }
  for (const auto& seat : seats) {
    if (!seat || seat->action == SkillState::None) continue;
    bytes.U8(static_cast<uint8_t>(seat->skill));
    bytes.U8(static_cast<uint8_t>(seat->step));
    bytes.U8(static_cast<uint8_t>(std::clamp(FlatAim + std::lround(seat->pitch), 0L, 200L)));
    if (seat->action == SkillState::大跳跃)
      WritePlace(bytes, seat->flyTo);
    else if (TellsStroke(seat->skill, seat->action))
      bytes.U8(static_cast<uint8_t>(std::clamp(seat->stroke, 0, 255)));
    else if (TellsCharge(seat->skill, seat->action))
      bytes.U8(static_cast<uint8_t>(std::lround(std::clamp(seat->charge, 0.0f, 1.0f) * 100)));
  }
  flags.Bit(false);  // the screen was cleared: nobody asks
  ByteWriter record;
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
  if (!bits.Next()) return {};
  const auto seats = std::span(down.seats).first(static_cast<size_t>(places));
  for (auto& seat : seats)
    if (bits.Next()) seat.emplace();
  std::array<bool, std::tuple_size_v<decltype(down.seats)>> acts{};  // also in a way that is unknown here
  for (size_t i = 0; i < seats.size(); ++i) {
    auto& seat = seats[i];
    const int time = times.Next(), kills = deeds.Next(), deaths = deeds.Next();
    if (!seat) continue;
    seat->kills = kills;
    seat->deaths = deaths;
    seat->online = bits.Next();
    if (!seat->online) continue;
    FighterState& state = seat->state;
    seat->time = time * 1e-3;
    seat->heard = static_cast<int16_t>(shorts.Next());
    const int stick = bytes.Next();
    state.moveAngle = stick == Stands ? -90 : stick * 2;
    state.figureHeading = static_cast<float>(bytes.Next()) / PerTurn;
    state.heading = static_cast<float>(bytes.Next()) / PerHeading;
    const int word = bytes.Next();
    acts[i] = word & 15;
    state.action = Known(word & 15, SkillState::轰炸伤害);
    state.jump = Known(word >> 4, SkyType::爬墙);
    bits.Next();
    const bool noInk = bits.Next(), enemyInk = bits.Next();
    state.ink = noInk ? MsgInkLocation::空地 : enemyInk ? MsgInkLocation::敌方 : MsgInkLocation::己方;
    state.form = bits.Next() ? SelfMode::墨鱼 : SelfMode::人形;
  }
  for (size_t i = 0; i < seats.size(); ++i) {
    auto& seat = seats[i];
    if (!seat) continue;
    FighterState& state = seat->state;
    if (seat->online) state.place = shorts.Place();
    seat->health = bytes.Next();
    if (seat->online && down.clock % 5 == 0) seat->score = static_cast<uint16_t>(shorts.Next());
    if (acts[i]) {
      state.skill = bytes.Next();
      state.step = bytes.Next();
      state.pitch = static_cast<float>(bytes.Next() - FlatAim);
      if (state.action == SkillState::大跳跃) state.flyTo = shorts.Place();
      if (TellsStroke(state.skill, state.action)) state.stroke = bytes.Next();
      if (TellsCharge(state.skill, state.action)) state.charge = static_cast<float>(bytes.Next()) / 100;
    }
    if (seat->health > 0) continue;
    seat->killer = bytes.Next();
    seat->killedBy = shorts.Next();
    if (randomWeapons)
      for (int i = 0; i < 4; ++i)
        seat->nextWeapon =
            static_cast<int>(static_cast<uint32_t>(seat->nextWeapon) << 8 | static_cast<uint32_t>(bytes.Next()));
    if (brawl) seat->relivePad = bytes.Next();
  }
  if (bits.Failed() || bytes.Failed() || shorts.Failed() || times.Failed()) return {};
  return down;
}
