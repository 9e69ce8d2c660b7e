#include "fight/link/InFightMessages.h"

#include "fight/link/SharedInk.h"

namespace {

enum MessageNumber : uint16_t {
  Buff同步 = 10024,
  Buff中断 = 10025,
  遮挡显示 = 10029,
  施放技能 = 11000,
  Ink = 11005,  // these two only we have
  Deed = 12000
};

// Cars, areas, boxes, items: their modes read them.
bool IsOfMode(int number) {
  constexpr int numbers[] = {10022, 10023, 10026, 10027, 10028, 13002, 14001, 14002, 16000};
  return std::ranges::count(numbers, number) > 0;
}

constexpr float Farthest = 2000;      // metres
constexpr float LargestValue = 1e8f;  // a weapon's number may be one

void WriteVector(ByteWriter& bytes, Vec3 value) {
  for (int i = 0; i < 3; ++i) bytes.F32(value[i]);
}

// Numbers that can't be end in a refusal.
class Reader : public ByteReader {
 public:
  using ByteReader::ByteReader;
  float Number(float most = Farthest) {
    const float value = F32();
    wrong |= !std::isfinite(value) || std::abs(value) > most;
    return wrong ? 0 : value;
  }
  Vec3 Vector() {
    const float x = Number(), y = Number(), z = Number();
    return {x, y, z};
  }
  bool Good() const { return !wrong && !Failed() && Left() == 0; }

 private:
  bool wrong = false;
};

// Only what was set is sent; the text in front says what.
void Write(ByteWriter& bytes, const SkillMessage& step) {
  std::string set;
  const auto mark = [&](bool there, char sign) {
    if (there) set += sign;
    return there;
  };
  const bool start = mark(step.StartPos != Vec3(0), '1'), end = mark(step.EndPos != Vec3(0), '2'),
             value = mark(step.SkillPargam != 1, '3'), way = mark(step.PlayerDirction != Vec3(0), '4'),
             state = mark(step.CSkillState != SkillState::开始, '5'), number = mark(step.SkillMsgIdx != 0, '6');
  bytes.I16(static_cast<int16_t>(set.size()));
  bytes.Raw(set);
  bytes.I32(step.SkillID);
  if (start) WriteVector(bytes, step.StartPos);
  if (end) WriteVector(bytes, step.EndPos);
  if (value) bytes.F32(step.SkillPargam);
  if (way) WriteVector(bytes, step.PlayerDirction);
  if (state) bytes.I32(static_cast<int32_t>(step.CSkillState));
  if (number) bytes.I32(step.SkillMsgIdx);
}

std::shared_ptr<BaseMessage> ReadSkill(Reader& bytes) {
  const auto step = std::make_shared<SkillMessage>();
  const auto text = bytes.Raw(bytes.U16());
  const auto has = [text](char sign) { return std::ranges::count(text, static_cast<uint8_t>(sign)) > 0; };
  step->SkillID = bytes.I32();
  if (has('1')) step->StartPos = bytes.Vector();
  if (has('2')) step->EndPos = bytes.Vector();
  if (has('3')) step->SkillPargam = bytes.Number(LargestValue);
  if (has('4')) step->PlayerDirction = bytes.Vector();
  if (has('5')) step->CSkillState = static_cast<SkillState>(std::clamp(bytes.I32(), 0, 10));
  if (has('6')) step->SkillMsgIdx = std::max(0, bytes.I32());
  return step;
}

std::shared_ptr<BaseMessage> ReadBuff(Reader& bytes) {
  const auto buff = std::make_shared<BuffMessage>();
  buff->BuffID = bytes.I16();
  buff->buffType = bytes.U8();
  buff->buffstatue = bytes.U8() == 0 ? BuffStatue::开始 : BuffStatue::结束;
  buff->buffIndexInList = bytes.I16();
  buff->loc = bytes.U8();
  return buff;
}

std::shared_ptr<BaseMessage> ReadBreak(Reader& bytes) {
  const auto buff = std::make_shared<BuffBreakMessage>();
  buff->beBreakIDLoc = bytes.U8();
  buff->buffType = bytes.U8();
  buff->buffIndexInList = bytes.I16();
  buff->newValue = bytes.I16();
  buff->buffID = bytes.I16();
  return buff;
}

std::shared_ptr<BaseMessage> ReadInk(Reader& bytes) {
  const auto ink = std::make_shared<InkMessage>();
  ink->moment = bytes.U32();
  for (int left = bytes.U16(); left > 0 && !bytes.Failed(); --left) {
    const uint8_t picture = bytes.U8(), radius = bytes.U8();
    const int16_t x = bytes.I16(), y = bytes.I16();
    ink->stamps.push_back({picture, radius, x, y});
  }
  return ink;
}

std::shared_ptr<BaseMessage> ReadDeed(Reader& bytes) {
  const auto deed = std::make_shared<DeedMessage>();
  while (bytes.Left() > 1) deed->numbers.push_back(bytes.I16());
  return deed;
}

}  // namespace

Bytes InFightMessages::WriteCmd(const BaseMessage& message) {
  ByteWriter bytes;
  const auto number = [&bytes](int value) { bytes.I16(static_cast<int16_t>(value)); };
  if (const auto* const step = dynamic_cast<const SkillMessage*>(&message)) {
    number(施放技能);
    ::Write(bytes, *step);
  } else if (const auto* const buff = dynamic_cast<const BuffMessage*>(&message)) {
    number(Buff同步);
    number(buff->BuffID);
    bytes.U8(static_cast<uint8_t>(buff->buffType));
    bytes.U8(static_cast<uint8_t>(buff->buffstatue));
    number(buff->buffIndexInList);
    bytes.U8(static_cast<uint8_t>(buff->loc));
  } else if (const auto* const change = dynamic_cast<const BuffBreakMessage*>(&message)) {
    number(Buff中断);
    bytes.U8(static_cast<uint8_t>(change->beBreakIDLoc));
    bytes.U8(static_cast<uint8_t>(change->buffType));
    for (const int value : {change->buffIndexInList, change->newValue, change->buffID}) number(value);
  } else if (dynamic_cast<const SeenMessage*>(&message)) {
    number(遮挡显示);
  } else if (const auto* const mode = dynamic_cast<const ModeMessage*>(&message)) {
    number(mode->number);
    bytes.Raw(mode->state);
  } else if (const auto* const deed = dynamic_cast<const DeedMessage*>(&message)) {
    number(Deed);
    for (const int16_t value : deed->numbers) number(value);
  } else if (const auto* const ink = dynamic_cast<const InkMessage*>(&message)) {
    number(Ink);
    bytes.I32(static_cast<int32_t>(ink->moment));
    number(static_cast<int>(ink->stamps.size()));
    for (const auto& [picture, radius, x, y] : ink->stamps) {
      bytes.U8(picture);
      bytes.U8(radius);
      bytes.I16(x);
      bytes.I16(y);
    }
  }
  return bytes.bytes;
}

std::shared_ptr<BaseMessage> InFightMessages::Read(std::span<const uint8_t> bytes) {
  Reader reader(bytes);
  std::shared_ptr<BaseMessage> message;
  const int number = reader.U16();
  if (IsOfMode(number)) {
    const auto mode = std::make_shared<ModeMessage>();
    const auto state = reader.Raw(reader.Left());
    mode->number = number;
    mode->state.assign(state.begin(), state.end());
    return mode;
  }
  switch (number) {
    case 施放技能:
      message = ReadSkill(reader);
      break;
    case Buff同步:
      message = ReadBuff(reader);
      break;
    case Buff中断:
      message = ReadBreak(reader);
      break;
    case 遮挡显示:
      message = std::make_shared<SeenMessage>();
      break;
    case Ink:
      message = ReadInk(reader);
      break;
    case Deed:
      message = ReadDeed(reader);
      break;
    default:
      return nullptr;
  }
  return reader.Good() ? message : nullptr;
}
