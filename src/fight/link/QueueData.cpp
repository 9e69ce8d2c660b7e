/*
 * Writes numbers into a queue of single flags and takes them out at the front. Writing goes
 * through Add and reading through Number, both with the highest bit first, so values come back
 * right if they are read in the same order and with the same widths. Bytes are put together by
 * ArrayAction instead.
 */
#include "fight/link/QueueData.h"

// A max of 5 needs 3 bits; 0, 1 and negative ones still take one.
static size_t BitsFor(int32_t max) {
  return max < 2 ? 1 : static_cast<size_t>(std::bit_width(static_cast<uint32_t>(max)));
}

void QueueData::Add(uint64_t value, size_t bits) {
  while (bits-- > 0) boolValues.push_back(value >> bits & 1);
}

// Bits above the width are dropped: 9 with a max of 5 becomes 001. The reader must pass the same
// max to DequeueIntForMax.
QueueData& QueueData::EnqueueForMax(int32_t value, int32_t max) {
  Add(static_cast<uint64_t>(value), BitsFor(max));
  return *this;
}

QueueData& QueueData::Enqueue(const std::vector<int32_t>& values, int32_t max) {
  for (const int32_t value : values) EnqueueForMax(value, max);
  return *this;
}

QueueData& QueueData::ReverseEnqueue(const Bytes& bytes, size_t bitCount) {
  Bools flags = ArrayAction::BytesToLeftBools(bytes);
  // Cuts off the flags beyond bitCount, or fills up with false; after the reversal that filling is
  // in front. The byte 6 with 3 bits goes 0, 1, 1 and then 1, 1, 0, which Number reads as 6 again.
  flags.resize(bitCount);
  return Enqueue(ArrayAction::Reverse(std::move(flags)));
}

bool QueueData::DequeueBit() {
  const Bools first = DequeueBit(1);
  return !first.empty() && first[0];
}

QueueData::Bools QueueData::DequeueBit(size_t len) {
  const auto end = boolValues.begin() + static_cast<ptrdiff_t>(std::min(len, boolValues.size()));
  Bools first(boolValues.begin(), end);
  boolValues.erase(boolValues.begin(), end);
  return first;
}

// When fewer flags are left, they form the low bits: 1, 0, 1 read as a short gives 5, and an empty
// queue gives 0.
uint64_t QueueData::Number(size_t bits) {
  uint64_t value = 0;
  for (const bool flag : DequeueBit(bits)) value = value << 1 | flag;
  return value;
}

int16_t QueueData::DequeueShort() { return static_cast<int16_t>(Number(16)); }
int32_t QueueData::DequeueInt() { return static_cast<int32_t>(Number(32)); }
int64_t QueueData::DequeueLong() { return static_cast<int64_t>(Number(64)); }
double QueueData::DequeueDouble() { return std::bit_cast<double>(Number(64)); }
uint8_t QueueData::DequeueRightAlignByte() { return ArrayAction::LeftBoolsToByte(DequeueBit(8)); }
uint8_t QueueData::DequeueLeftAlignByte() { return ArrayAction::RightBoolsToByte(DequeueBit(8)); }
int32_t QueueData::DequeueIntForMax(int32_t max) { return static_cast<int32_t>(Number(BitsFor(max))); }

// Stops when the flags run out, but a last value may be made of fewer bits: 20 flags read as
// shorts give two values, the second of 4 bits. As its return type is deduced, it has to be
// defined above its callers.
auto QueueData::Several(size_t len, auto next) {
  std::vector<decltype(next())> values;
  while (values.size() < len && !boolValues.empty()) values.push_back(next());
  return values;
}

Bytes QueueData::DequeueRightAlignByteArray(size_t len) {
  return Several(len, [this] { return DequeueRightAlignByte(); });
}
Bytes QueueData::DequeueLeftAlignByteArray(size_t len) {
  return Several(len, [this] { return DequeueLeftAlignByte(); });
}
std::vector<int16_t> QueueData::DequeueShortArray(size_t len) {
  return Several(len, [this] { return DequeueShort(); });
}
std::vector<int32_t> QueueData::DequeueIntArray(size_t len) {
  return Several(len, [this] { return DequeueInt(); });
}
std::vector<int32_t> QueueData::DequeueIntArrayForMax(size_t len, int32_t max) {
  return Several(len, [this, max] { return DequeueIntForMax(max); });
}
std::vector<int64_t> QueueData::DequeueLongArray(size_t len) {
  return Several(len, [this] { return DequeueLong(); });
}
std::vector<double> QueueData::DequeueDoubleArray(size_t len) {
  return Several(len, [this] { return DequeueDouble(); });
}

const QueueData::Bools& QueueData::ToBoolArray() const { return boolValues; }
Bytes QueueData::ToRightAlignByteArray() const { return ArrayAction::LeftBoolsToBytes(boolValues); }

// The lowest bit of each byte comes first here, as DequeueRightAlignByte expects it, and not the
// highest as in Enqueue of a number.
QueueData QueueData::FromRightAlignByteArray(std::span<const uint8_t> bytes) {
  return QueueData().Enqueue(ArrayAction::BytesToLeftBools(bytes));
}
