#include "fight/link/InFightMessages.h"

#include "fight/link/ModeMessages.h"
#include "fight/link/SharedInk.h"

namespace {

enum MessageNumber : uint16_t {
  运输模式分数 = 10023,
  Buff同步 = 10024,
  Buff中断 = 10025,
  抢地盘模式分数 = 10026,
  Buff随机模式生成 = 10027,
  施放技能 = 11000,
  生成点位置 = 14001,
  中立怪物死亡 = 14002,
  Ink = 11005,  // these two only we have
  Deed = 12000
};

constexpr float Farthest = 2000;      // metres
constexpr float LargestValue = 1e8f;  // a weapon's number may be one

class Writer : public ByteWriter {
 public:
  void operator()(uint8_t value) { U8(value); }
  void operator()(int16_t value) { I16(value); }
  void operator()(int32_t value) { I32(value); }
  void operator()(float value, float = Farthest) { F32(value); }
  void operator()(const std::string& text) {
    I16(static_cast<int16_t>(text.size()));
    Raw(text);
  }
  void Expect(const auto&, int64_t) {}
  void ExpectRest(const std::vector<int16_t>&) {}
};

// Numbers that can't be end in a refusal.
class Reader : public ByteReader {
 public:
  using ByteReader::ByteReader;
  void operator()(uint8_t& value) { value = U8(); }
  void operator()(int16_t& value) { value = I16(); }
  void operator()(int32_t& value) { value = I32(); }
  void operator()(float& value, float most = Farthest) {
    value = F32();
    wrong |= !std::isfinite(value) || std::abs(value) > most;
    if (wrong) value = 0;
  }
  void operator()(std::string& text) {
    const auto read = Raw(U16());
    text.assign(read.begin(), read.end());
  }
  // A list of so many comes.
  void Expect(auto& list, int64_t count) {
    wrong |= count < 0 || count > static_cast<int64_t>(Left());
    list.resize(wrong ? 0 : static_cast<size_t>(count));
  }
  void ExpectRest(std::vector<int16_t>& list) { list.resize(Left() / 2); }
  bool Good() const { return !wrong && !Failed() && Left() == 0; }

 private:
  bool wrong = false;
};

// Each message goes through its fields once, whether it is written or read.

template <class Told>
void PassAs(auto& bytes, auto& value) {
  auto told = static_cast<Told>(value);
  bytes(told);
  value = static_cast<std::remove_reference_t<decltype(value)>>(told);
}

template <class Count>
void PassCount(auto& bytes, auto& list) {
  auto count = static_cast<Count>(list.size());
  bytes(count);
  bytes.Expect(list, count);
}

void Pass(auto& bytes, Vec3& value) {
  for (int i = 0; i < 3; ++i) bytes(value[i]);
}

// Only what was set is sent; the text in front says what.
void Pass(auto& bytes, SkillMessage& step) {
  std::string set;
  const auto mark = [&set](bool there, char sign) {
    if (there) set += sign;
  };
  mark(step.StartPos != Vec3(0), '1'), mark(step.EndPos != Vec3(0), '2'), mark(step.SkillPargam != 1, '3');
  mark(step.PlayerDirction != Vec3(0), '4'), mark(step.CSkillState != SkillState::开始, '5');
  mark(step.SkillMsgIdx != 0, '6');
  bytes(set);
  const auto has = [&set](char sign) { return set.find(sign) != std::string::npos; };
  bytes(step.SkillID);
  if (has('1')) Pass(bytes, step.StartPos);
  if (has('2')) Pass(bytes, step.EndPos);
  if (has('3')) bytes(step.SkillPargam, LargestValue);
  if (has('4')) Pass(bytes, step.PlayerDirction);
  if (has('5')) {
    PassAs<int32_t>(bytes, step.CSkillState);
    step.CSkillState = std::clamp(step.CSkillState, SkillState::None, SkillState::轰炸伤害);
  }
  if (has('6')) bytes(step.SkillMsgIdx);
  step.SkillMsgIdx = std::max(0, step.SkillMsgIdx);
}

void Pass(auto& bytes, BuffMessage& buff) {
  PassAs<int16_t>(bytes, buff.BuffID);
  PassAs<uint8_t>(bytes, buff.buffType);
  PassAs<uint8_t>(bytes, buff.buffstatue);
  if (buff.buffstatue != BuffStatue::开始) buff.buffstatue = BuffStatue::结束;
  PassAs<int16_t>(bytes, buff.buffIndexInList);
  PassAs<uint8_t>(bytes, buff.loc);
}

void Pass(auto& bytes, BuffBreakMessage& change) {
  for (int* const value : {&change.beBreakIDLoc, &change.buffType}) PassAs<uint8_t>(bytes, *value);
  for (int* const value : {&change.buffIndexInList, &change.newValue, &change.buffID}) PassAs<int16_t>(bytes, *value);
}

void Pass(auto& bytes, StationValueMessage& car) { bytes(car.LeftValue), bytes(car.RightValue); }

void Pass(auto& bytes, GrabLandScoreMessage& area) {
  bytes(area.isLeftColor), bytes(area.leftScore), bytes(area.rightScore);
}

void Pass(auto& bytes, RandomPopMessage& box) { bytes(box.buffIndexInList), bytes(box.buffID); }

void Pass(auto& bytes, GenerateItemMessage& balloons) {
  PassCount<int32_t>(bytes, balloons.IntArray);
  for (int32_t& place : balloons.IntArray) bytes(place);
}

void Pass(auto& bytes, ItemDieMessage& balloon) { bytes(balloon.place), bytes(balloon.by); }

void Pass(auto& bytes, InkMessage& ink) {
  PassAs<int32_t>(bytes, ink.moment);
  PassCount<int16_t>(bytes, ink.stamps);
  for (auto& [picture, radius, x, y] : ink.stamps) bytes(picture), bytes(radius), bytes(x), bytes(y);
}

void Pass(auto& bytes, DeedMessage& deed) {
  bytes.ExpectRest(deed.numbers);
  for (int16_t& value : deed.numbers) bytes(value);
}

struct Kind {
  MessageNumber number;
  bool (*write)(const BaseMessage& message, Writer& bytes);  // false: it is of another kind
  std::shared_ptr<BaseMessage> (*read)(Reader& bytes);
};

template <MessageNumber number, class Message>
constexpr Kind Of() {
  return {number,
          [](const BaseMessage& message, Writer& bytes) {
            const auto* const known = dynamic_cast<const Message*>(&message);
            if (!known) return false;
            Message told = *known;
            bytes(static_cast<int16_t>(number));
            Pass(bytes, told);
            return true;
          },
          [](Reader& bytes) -> std::shared_ptr<BaseMessage> {
            const auto message = std::make_shared<Message>();
            Pass(bytes, *message);
            return message;
          }};
}

constexpr Kind kinds[] = {
    Of<施放技能, SkillMessage>(),
    Of<Ink, InkMessage>(),
    Of<Buff同步, BuffMessage>(),
    Of<Buff中断, BuffBreakMessage>(),
    Of<运输模式分数, StationValueMessage>(),
    Of<抢地盘模式分数, GrabLandScoreMessage>(),
    Of<Buff随机模式生成, RandomPopMessage>(),
    Of<生成点位置, GenerateItemMessage>(),
    Of<中立怪物死亡, ItemDieMessage>(),
    Of<Deed, DeedMessage>(),
};

}  // namespace

Bytes InFightMessages::WriteCmd(const BaseMessage& message) {
  Writer bytes;
  std::ranges::any_of(kinds, [&](const Kind& kind) { return kind.write(message, bytes); });
  return bytes.bytes;
}

std::shared_ptr<BaseMessage> InFightMessages::Read(std::span<const uint8_t> bytes) {
  Reader reader(bytes);
  const auto kind = std::ranges::find(kinds, reader.U16(), &Kind::number);
  const std::shared_ptr<BaseMessage> message = kind == std::end(kinds) ? nullptr : kind->read(reader);
  return reader.Good() ? message : nullptr;
}

InFightMessages::Packet InFightMessages::ReadAll(std::span<const uint8_t> bytes) {
  ByteReader reader(bytes);
  Packet packet{.sender = reader.I32()};
  for (int left = reader.U16(); left > 0 && !reader.Failed(); --left)
    packet.messages.push_back(Read(reader.Raw(reader.U16())));
  return packet;
}
