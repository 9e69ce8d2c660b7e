/*
 * Turns messages into bytes and back with a single description of each type: a Pass overload names
 * the fields in order, and Writer and Reader answer the same calls. The table of kinds ties
 * numbers to types. WriteCmd searches it by the type of the message, Read by the number in front,
 * and ReadAll cuts a packet into pieces and hands each to Read. The order of calls in a Pass is
 * the layout in bytes, so both ends must change together.
 */
#include "fight/link/InFightMessages.h"

#include "fight/link/ByteArrayExpand.h"
#include "fight/link/FighterMessages.h"
#include "fight/link/MessageNumber.h"
#include "fight/link/ModeMessages.h"
#include "fight/link/SharedInk.h"
#include "fight/link/UpProtocolItem.h"

namespace {

constexpr MessageNumber Ink{11005}, Deed{12000};  // these two only we have

// The bound for a float whose Pass names no other: a coordinate of 2500 gets the whole message
// refused.
constexpr float Farthest = 2000;      // metres
constexpr float LargestValue = 1e8f;  // a weapon's number may be one

// Takes the same calls as Reader, so that one Pass serves both. Bounds and expected counts mean
// nothing when writing, so those arguments are ignored here.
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
    // After the first bad number the later floats become 0 too, so no NaN or infinity gets into a
    // message, even one about to be refused.
    if (wrong) value = 0;
  }
  void operator()(std::string& text) {
    const auto read = Raw(U16());
    text.assign(read.begin(), read.end());
  }
  // A list of so many comes.
  void Expect(auto& list, int64_t count) {
    // An element takes at least one byte, so a count above the bytes left can't be true. With 20
    // bytes left, a count of 1000000 empties the list instead of claiming memory for it.
    wrong |= count < 0 || count > static_cast<int64_t>(Left());
    list.resize(wrong ? 0 : static_cast<size_t>(count));
  }
  // Of 7 bytes left, 3 numbers are read and one byte stays over, for which Good then refuses the
  // message.
  void ExpectRest(std::vector<int16_t>& list) { list.resize(Left() / 2); }
  // Bytes left over count as an error as well: a message has to fill its piece exactly.
  bool Good() const { return !wrong && !Failed() && Left() == 0; }

 private:
  bool wrong = false;
};

// Each message goes through its fields once, whether it is written or read.

template <class Told>
void PassAs(auto& bytes, auto& value) {
  // The value goes out in the narrower type and comes back from it, so what doesn't fit is cut:
  // 70000 passed as int16_t turns into 4464.
  auto told = static_cast<Told>(value);
  bytes(told);
  value = static_cast<std::remove_reference_t<decltype(value)>>(told);
}

// When reading, the list must be fresh: its size of 0 is overwritten by the count that comes, and
// Expect then makes room for the loop that follows. When writing, Expect does nothing.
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
  // When reading, the signs gathered from the fresh message are replaced by those that arrive, and
  // a field without its sign keeps its default. A step with only its two places set sends "12".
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
    // Keeps a number from outside within the enum. When writing it comes too late to alter the
    // bytes and touches only the copy.
    step.CSkillState = std::clamp(step.CSkillState, SkillState::None, SkillState::轰炸伤害);
  }
  if (has('6')) bytes(step.SkillMsgIdx);
  step.SkillMsgIdx = std::max(0, step.SkillMsgIdx);
}

void Pass(auto& bytes, BuffMessage& buff) {
  PassAs<int16_t>(bytes, buff.BuffID);
  PassAs<uint8_t>(bytes, buff.buffType);
  PassAs<uint8_t>(bytes, buff.buffstatue);
  // Receivers meet two states only: whatever isn't a start counts as an end.
  if (buff.buffstatue != BuffStatue::开始) buff.buffstatue = BuffStatue::结束;
  PassAs<int16_t>(bytes, buff.buffIndexInList);
  PassAs<uint8_t>(bytes, buff.loc);
}

void Pass(auto& bytes, BuffBreakMessage& change) {
  // The order within these braces is the order of the bytes.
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

void Pass(auto& bytes, ItemDieMessage& balloon) { bytes(balloon.intVector2.x), bytes(balloon.intVector2.y); }

void Pass(auto& bytes, InkMessage& ink) {
  PassAs<int32_t>(bytes, ink.moment);
  PassCount<int16_t>(bytes, ink.stamps);
  // The seat isn't sent, and the order of sending differs from that of the members.
  for (auto& [x, y, picture, seat, radius] : ink.stamps)
    PassAs<uint8_t>(bytes, picture), bytes(radius), bytes(x), bytes(y);
}

void Pass(auto& bytes, DeedMessage& deed) {
  // No count goes ahead, the numbers run to the end of the message. So nothing can follow them.
  bytes.ExpectRest(deed.numbers);
  for (int16_t& value : deed.numbers) bytes(value);
}

void Pass(auto& bytes, JoyUpdateMessage& stick) {
  PassAs<uint8_t>(bytes, stick.joy1);
  bytes(stick.joy1Vec.x), bytes(stick.joy1Vec.y);
}

void Pass(auto& bytes, LeftJoyMessage& move) {
  // Hundredths of a second in one byte, so the time has to stay below 2.56. The small addition
  // keeps a product just under a whole number from losing a step: 0.05 gives 5.
  auto time = static_cast<uint8_t>(move.MoveTime > 0.007f ? move.MoveTime * 100 + 0.001f : 0);
  bytes(time);
  move.MoveTime = static_cast<float>(time) / 100;
  // With a time of 0 the message ends here, for writer and reader alike.
  if (!time) return;
  PassAs<uint8_t>(bytes, move.Joy);
  Pass(bytes, move.Position);
  // A stick let go has no direction to send. Otherwise fractions are dropped: 37.8 arrives as 37.
  if (move.Joy != JoystickState::结束) PassAs<int16_t>(bytes, move.JoyVec.x), PassAs<int16_t>(bytes, move.JoyVec.y);
}

void Pass(auto& bytes, RightJoyMessage& turn) {
  // One byte counts steps of 1.5 degrees: 60 is read as 90 degrees.
  auto told = static_cast<uint8_t>(UpProtocolItem::AngleOf(turn.EulerAngles.y) / 100);
  bytes(told);
  turn.EulerAngles = {0, static_cast<float>(told) * 1.5f, 0};
}

void Pass(auto& bytes, HitPlayerMessage& hit) {
  bytes(hit.AttackID);
  Pass(bytes, hit.vpos);
  bytes(hit.harm, LargestValue), bytes(hit.controllerID), bytes(hit.WeaponType);
}

void Pass(auto& bytes, MapIndexMessage& map) {
  PassCount<int32_t>(bytes, map.dic);
  for (auto& [index, colour, mark] : map.dic) bytes(index), bytes(colour), bytes(mark);
}

// For these the number says it all, and a byte after it gets them refused.
void Pass(auto&, JumpMessage&) {}
void Pass(auto&, ReliveMessage&) {}
void Pass(auto&, LandminesMessage&) {}
void Pass(auto& bytes, FlyMessage& flight) { Pass(bytes, flight.TargetPos); }
void Pass(auto& bytes, RobotPosMessage& robot) { Pass(bytes, robot.vPos); }
void Pass(auto& bytes, RobotDyeInkMessage& ink) { Pass(bytes, ink.Pos); }
void Pass(auto& bytes, ChangeModeMessgae& change) { PassAs<uint8_t>(bytes, change.selfMode); }
void Pass(auto& bytes, DieMessage& death) { bytes(death.AttackID); }
void Pass(auto& bytes, BrushDataMessage& brush) { bytes(brush.BrushModelList); }
void Pass(auto& bytes, ChooseColorMessage& choice) { bytes(choice.colorIndex); }
void Pass(auto& bytes, TransportInfoMessage& rider) { bytes(rider.isOnWalls), bytes(rider.isStandStaion); }

struct MessageKind {
  MessageNumber number;
  bool (*write)(const BaseMessage& message, Writer& bytes);  // false: it is of another kind
  std::shared_ptr<BaseMessage> (*read)(Reader& bytes);
};

template <MessageNumber number, class Message>
constexpr MessageKind Of() {
  return {number,
          [](const BaseMessage& message, Writer& bytes) {
            const auto* const known = dynamic_cast<const Message*>(&message);
            if (!known) return false;
            // Pass writes rounded values back into what it is given, so it gets a copy and the
            // caller's message stays as it was.
            Message told = *known;
            // The braces let only a number that fits 16 bits compile.
            bytes(int16_t{number});
            Pass(bytes, told);
            return true;
          },
          [](Reader& bytes) -> std::shared_ptr<BaseMessage> {
            const auto message = std::make_shared<Message>();
            Pass(bytes, *message);
            return message;
          }};
}

// Both searches take the first row that fits. Where two rows share a number, as with 死亡, the upper
// one decides what is read.
constexpr MessageKind kinds[] = {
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
    Of<操作杆同步, JoyUpdateMessage>(),
    Of<旋转角度同步, RightJoyMessage>(),
    Of<跳跃, JumpMessage>(),
    Of<墨鱼变身, ChangeModeMessgae>(),
    Of<位置同步, LeftJoyMessage>(),
    Of<飞行, FlyMessage>(),
    Of<打中敌人, HitPlayerMessage>(),
    Of<机器人行走, RobotPosMessage>(),
    Of<运输个人信息, TransportInfoMessage>(),
    Of<刷地数据, BrushDataMessage>(),
    Of<死亡, DieMessage>(),
    Of<死亡, ReliveMessage>(),
    Of<机器人额外涂墨, RobotDyeInkMessage>(),
    Of<设置颜色, ChooseColorMessage>(),
    Of<地雷类状态, LandminesMessage>(),
    Of<地图染色数据, MapIndexMessage>(),
};

}  // namespace

Bytes InFightMessages::WriteCmd(const BaseMessage& message) {
  Writer bytes;
  // Stops at the first kind that accepts the message. If none does, the result is empty.
  std::ranges::any_of(kinds, [&](const MessageKind& kind) { return kind.write(message, bytes); });
  return bytes.bytes;
}

std::shared_ptr<BaseMessage> InFightMessages::Read(std::span<const uint8_t> bytes) {
  Reader reader(bytes);
  const auto kind = std::ranges::find(kinds, reader.I16(), &MessageKind::number);
  const std::shared_ptr<BaseMessage> message = kind == std::end(kinds) ? nullptr : kind->read(reader);
  // The message is judged only after all its fields were read, so a half-filled one never leaves
  // here.
  return reader.Good() ? message : nullptr;
}

InFightMessages::Packet InFightMessages::ReadAll(std::span<const uint8_t> bytes) {
  ByteReader reader(bytes);
  Packet packet{.sender = reader.I32()};
  // Each message has its own length in front and its own Reader, so a refused one leaves a null in
  // the list and the next is still found. Callers must expect such nulls.
  for (int left = reader.U16(); left > 0 && !reader.Failed(); --left)
    packet.messages.push_back(Read(ByteArrayExpand::ReadBytes_UShort(reader)));
  return packet;
}
