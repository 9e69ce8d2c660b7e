/*
 * Writes the fields of a record into separate lists of flags, bytes and shorts, and reads them
 * back. A client's QueueIn is packed by ToJavaReverseBitBytes and read by the QueueOut that takes
 * bytes; a server's goes through PutInto and the QueueOut that takes a GameObject. Nothing in the
 * data names a field, so both ends must go through the same fields in the same order.
 */
#include "fight/link/Queues.h"

#include "core/Debuger.h"
#include "engine/net/bytes.h"
#include "fight/link/ArrayAction.h"

namespace {

// A missing array becomes an empty one, so the record counts as short once something is read from
// it.
template <class T>
std::vector<T> Values(const GameObject& record, std::string_view key) {
  const auto* const values = record.Get<std::vector<T>>(key);
  return values ? *values : std::vector<T>();
}

}  // namespace

void QueueIn::operator()(int16_t value) { side == Of::Server ? shortValues.push_back(value) : Enqueue(value, 2); }

// 770 in two bytes becomes 3, 2.
void QueueIn::Enqueue(int64_t value, int bytes) {
  while (bytes-- > 0) byteValues.push_back(static_cast<uint8_t>(value >> 8 * bytes));
}

// The flags grow by eights, so the division leaves no rest: 10 flags take 16 places and two bytes,
// and the first byte is 2. That count has to fit into one byte, which is enough for 2040 flags.
Bytes QueueIn::ToJavaReverseBitBytes() const {
  Bytes packed(1 + boolValues.size() / 8);
  packed[0] = static_cast<uint8_t>(packed.size() - 1);
  ArrayAction::RightBoolsToBytes(boolValues, 0, boolInIndex, packed, 1);
  packed.insert(packed.end(), byteValues.begin(), byteValues.end());
  return packed;
}

QueueIn QueueIn::test() {
  QueueIn queue(Of::Client);
  queue(true), queue(uint8_t{2}), queue(int16_t{3}), queue(4), queue(int64_t{5}), queue(1.1);
  queue(std::vector<bool>{true, false, false, false, false, false, false, false, true, false});
  queue(Bytes{2, 2}), queue(std::vector<int16_t>{3, 3});
  // 11 flags and 29 bytes of numbers make 1 + 2 + 29 = 32 bytes.
  const Bytes packed = queue.ToJavaReverseBitBytes();
  std::string numbers, bits;
  for (const uint8_t byte : packed) {
    numbers += Format(" {}", int{byte});
    bits += " " + ArrayAction::ByteToLeftBoolsString(byte);
  }
  Debuger::LogError("{}\n{}", numbers, bits);
  return queue;
}

// Leaves out the unused places of the last group of eight.
void QueueIn::PutInto(GameObject& record, const QueueKeys& keys) const {
  const std::vector<bool> flags(boolValues.begin(), boolValues.begin() + static_cast<ptrdiff_t>(boolInIndex));
  record.Put(keys.booleans, flags).Put(keys.bytes, byteValues).Put(keys.shorts, shortValues);
}

QueueOut::QueueOut(std::span<const uint8_t> packed) : shortsAmongBytes(true) {
  ByteReader reader(packed);
  booleanValues = ArrayAction::BytesToRightBools(reader.Raw(reader.U8()));
  const auto bytes = reader.Raw(reader.Left());
  byteValues.assign(bytes.begin(), bytes.end());
  // Data that ends within the announced flags is short from the start.
  isShort = reader.Failed();
}

QueueOut::QueueOut(const GameObject& record, const QueueKeys& keys)
    : booleanValues(Values<bool>(record, keys.booleans)),
      byteValues(record.GetBytes(keys.bytes)),
      shortValues(Values<int16_t>(record, keys.shorts)) {}

int16_t QueueOut::DequeueShort() {
  if (!shortsAmongBytes) return Next(shortValues, shortOutIndex);
  // The high byte is read in a statement of its own, because the operands of | may be evaluated in
  // either order.
  const int high = DequeueLeftAlignByte();
  return static_cast<int16_t>(high << 8 | DequeueLeftAlignByte());
}

// Bytes that are missing count as 0 and set isShort: from 0, 1 alone comes 65536.
int32_t QueueOut::DequeueInt() {
  uint32_t whole = 0;
  for (int i = 0; i < 4; ++i) whole = whole << 8 | DequeueLeftAlignByte();
  return static_cast<int32_t>(whole);
}
