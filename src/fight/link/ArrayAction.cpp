/*
 * Turns bytes into lists of flags and back, in either bit order. The reading calls end in Unpack
 * and the packing ones in Pack, directly or through Packed, which wants whole groups of eight, or
 * Aligned, which takes an unfinished last byte. The mirrored, reversed and dequeued forms are made
 * by reading in one order and writing in the other, or by turning the list round first.
 */
#include "fight/link/ArrayAction.h"

#include <stdexcept>

#include "engine/base/text.h"
#include "fight/link/QueueData.h"

namespace {

using Bools = ArrayAction::Bools;

constexpr size_t PerByte = 8;
enum class Begins : bool { Lowest, Highest };

// The same shift serves both directions, so what one order unpacks the same order packs again.
// Flag 0 is shifted by 0 when the lowest bit begins and by 7 when the highest does.
size_t ShiftOf(size_t flag, Begins side) { return side == Begins::Lowest ? flag : PerByte - 1 - flag; }

Bools Unpack(std::span<const uint8_t> bytes, Begins side) {
  Bools flags;
  flags.reserve(bytes.size() * PerByte);
  for (const unsigned byte : bytes)
    for (size_t flag = 0; flag < PerByte; ++flag) flags.push_back(byte >> ShiftOf(flag, side) & 1);
  return flags;
}

// Reads `count` flags beginning at `from` and adds them to `bytes`, which must have room for them.
// The check comes before the first write, so a call that throws here has changed nothing.
void Pack(const Bools& flags, size_t from, size_t count, std::span<uint8_t> bytes, Begins side) {
  if (from + count > flags.size()) throw std::out_of_range("a byte needs eight flags");
  auto next = flags.begin() + static_cast<ptrdiff_t>(from);
  // The range is worked out once, before `count` shrinks in the loop: 12 flags make two rounds, of
  // eight and of four.
  for (uint8_t& byte : bytes.first((count + PerByte - 1) / PerByte)) {
    unsigned value = 0;
    for (size_t flag = 0; flag < std::min(count, PerByte); ++flag) value |= unsigned{*next++} << ShiftOf(flag, side);
    // A sum, not an overwrite, so the bytes must start at zero to hold just the flags. A bit that
    // is already set carries into the next one: 1 and 1 make 2.
    byte = static_cast<uint8_t>(byte + value);
    count -= std::min(count, PerByte);
  }
}

size_t BytesFor(size_t flags) { return (flags + PerByte - 1) / PerByte; }

// Needs eight flags for each byte. Twelve flags ask for two bytes by BytesFor, thus for sixteen
// flags, and Pack throws.
Bytes Packed(const Bools& flags, size_t len, Begins side) {
  Bytes bytes(len);
  Pack(flags, 0, len * PerByte, bytes, side);
  return bytes;
}

// Takes what Packed refuses: twelve flags fill one byte and the low half of the next, whose upper
// four bits stay zero. More flags than `len` bytes can hold are refused, not cut.
Bytes Aligned(const Bools& flags, size_t len) {
  if (flags.size() > len * PerByte) throw std::invalid_argument("too many flags for this number");
  Bytes bytes(len);
  Pack(flags, 0, flags.size(), bytes, Begins::Lowest);
  return bytes;
}

}  // namespace

Bools ArrayAction::ByteToLeftBools(uint8_t b) { return BytesToLeftBools({&b, 1}); }
Bools ArrayAction::ByteToRightBools(uint8_t b) { return BytesToRightBools({&b, 1}); }
Bools ArrayAction::ByteToBools(uint8_t b) { return ByteToRightBools(b); }

std::string ArrayAction::ByteToLeftBoolsString(uint8_t b) {
  std::string text;
  for (const bool flag : ByteToLeftBools(b)) text += flag ? '1' : '0';
  return text;
}

Bools ArrayAction::BytesToLeftBools(std::span<const uint8_t> bytes) { return Unpack(bytes, Begins::Lowest); }
Bools ArrayAction::BytesToRightBools(std::span<const uint8_t> bytes) { return Unpack(bytes, Begins::Highest); }
// The bytes are turned round but not their bits, so a number stored with its low byte first reads
// like a written binary number: {1,2,3} begins with 00000011.
Bools ArrayAction::BytesToBools(std::span<const uint8_t> bytes) {
  return BytesToRightBools(Reverse(Bytes(bytes.begin(), bytes.end())));
}

Bools ArrayAction::BitConverterToLeftBools(int32_t value) {
  Bools flags;
  for (int bit = 0; bit < 32; ++bit) flags.push_back(value >> bit & 1);
  return flags;
}
Bools ArrayAction::BitConverterToRightBools(int32_t value) { return Reverse(BitConverterToLeftBools(value)); }

uint8_t ArrayAction::LeftBoolsToByte(const Bools& flags) { return LeftBoolsToBytes(flags, 1)[0]; }
uint8_t ArrayAction::RightBoolsToByte(const Bools& flags) { return RightBoolsToBytes(flags, 1)[0]; }
Bytes ArrayAction::LeftBoolsToBytes(const Bools& flags) { return LeftBoolsToBytes(flags, BytesFor(flags.size())); }
Bytes ArrayAction::LeftBoolsToBytes(const Bools& flags, size_t len) { return Packed(flags, len, Begins::Lowest); }
Bytes ArrayAction::RightBoolsToBytes(const Bools& flags) { return RightBoolsToBytes(flags, BytesFor(flags.size())); }
Bytes ArrayAction::RightBoolsToBytes(const Bools& flags, size_t len) { return Packed(flags, len, Begins::Highest); }

Bytes& ArrayAction::RightBoolsToBytes(const Bools& flags, size_t startIndex, size_t endIndex, Bytes& bytes,
                                      size_t bytesStartIndex) {
  // An unfinished group counts whole: from 0 to 12 gives two bytes, and sixteen flags must be
  // there. An empty or backward range adds nothing.
  const size_t len = startIndex < endIndex ? BytesFor(endIndex - startIndex) : 0;
  if (bytesStartIndex + len > bytes.size()) throw std::out_of_range("no room for so many flags");
  Pack(flags, startIndex, len * PerByte, std::span(bytes).subspan(bytesStartIndex), Begins::Highest);
  return bytes;
}

// Reading from the lowest bit and writing from the highest mirrors each byte in its place: {1,2,3}
// becomes {128,64,192}. ReverseArrAndBit then also turns the order of the bytes, to {192,64,128}.
Bytes ArrayAction::ReverseBit(const Bytes& bytes) { return RightBoolsToBytes(BytesToLeftBools(bytes)); }
Bytes ArrayAction::ReverseArrAndBit(const Bytes& bytes) { return Reverse(ReverseBit(bytes)); }

Bytes ArrayAction::ToRightAlignByteArray(const Bools& flags) { return Aligned(flags, BytesFor(flags.size())); }
Bools ArrayAction::FromRightAlignByteArray(std::span<const uint8_t> bytes) { return BytesToLeftBools(bytes); }
uint8_t ArrayAction::DequeueRightAlignByte(const Bools& flags) { return Aligned(flags, 1)[0]; }

uint8_t ArrayAction::DequeueLeftAlignByte(Bools& flags) {
  // Aligned puts the first flag lowest, so the list is turned to make it the highest. Fewer than
  // eight flags still read as a binary number: 1,1,0 gives 6.
  std::reverse(flags.begin(), flags.end());
  return DequeueRightAlignByte(flags);
}
uint8_t ArrayAction::DequeueLeftAlignByte22(Bools flags) { return DequeueLeftAlignByte(flags); }

Bytes ArrayAction::DequeueShort(Bools& flags) {
  // The sixteen flags of {1,2}, highest first, are the number 258, which comes out as the bytes
  // {2,1}. Fewer flags leave the upper bits zero, more than sixteen throw.
  std::reverse(flags.begin(), flags.end());
  return Aligned(flags, 2);
}
Bytes ArrayAction::DequeueShort22(Bools flags) { return DequeueShort(flags); }

Bytes ArrayAction::UTF8ToBytes(std::string_view text) { return {text.begin(), text.end()}; }
std::string ArrayAction::BytesToUTF8(std::span<const uint8_t> bytes) { return {bytes.begin(), bytes.end()}; }

std::string ArrayAction::test() {
  const Bytes sample{1, 2, 3}, one{1}, two{1, 2};
  Bools ofOne = BytesToRightBools(one), ofTwo = BytesToRightBools(two);
  // The form with 22 works on a copy and must run first; the other one leaves `ofOne` reversed.
  // The same holds for the shorts below.
  const uint8_t newByte = DequeueLeftAlignByte22(ofOne), oldByte = DequeueLeftAlignByte(ofOne);
  const Bytes newShort = DequeueShort22(ofTwo), oldShort = DequeueShort(ofTwo);
  const Bools left = BytesToLeftBools(sample);
  using Line = std::pair<std::string_view, Bools>;
  const std::vector<std::vector<Line>> groups{
      {{"1", ByteToLeftBools(1)}},
      {{"BytesToLeftBools({1,2,3})", left}, {"BytesToRightBools({1,2,3})", BytesToRightBools(sample)}},
      {{"ReverseArrAndBit({1,2,3})", BytesToRightBools(ReverseArrAndBit(sample))},
       {"Reverse({1,2,3})", BytesToRightBools(Reverse(sample))},
       {"ReverseBit({1,2,3})", BytesToRightBools(ReverseBit(sample))}},
      {{"BytesToBools({1,2,3})", BytesToBools(sample)}, {"ByteToBools(1)", ByteToBools(1)}},
      {{"old DequeueLeftAlignByte(1)", ByteToRightBools(oldByte)},
       {"new DequeueLeftAlignByte(1)", ByteToRightBools(newByte)}},
      {{"old DequeueShort({1,2})", BytesToRightBools(oldShort)},
       {"new DequeueShort({1,2})", BytesToRightBools(newShort)}},
      {{"old ToRightAlignByteArray", BytesToRightBools(ToRightAlignByteArray(left))},
       {"new ToRightAlignByteArray", BytesToRightBools(QueueData().Enqueue(left).ToRightAlignByteArray())}}};
  constexpr size_t LabelWidth = 30;
  std::string text(60, '-');
  for (const std::vector<Line>& group : groups) {
    text += '\n';
    for (const auto& [call, flags] : group) {
      const std::string label = std::string(call) + " = ";
      // Labels end at the same column. The smaller of the two widths is subtracted, as a longer
      // label would otherwise wrap the unsigned difference to a huge padding.
      text += '\n' + std::string(LabelWidth - std::min(LabelWidth, label.size()), ' ') + label;
      for (size_t i = 0; i < flags.size(); ++i)
        text += Format(i % PerByte == PerByte - 1 ? "{} " : "{}", int{flags[i]});
    }
  }
  return text;
}
