#include "fight/link/Queues.h"

#include "engine/net/bytes.h"

namespace {

constexpr size_t PerByte = 8;
constexpr unsigned First = 0x80;

template <class T>
std::vector<T> Values(const GameObject& record, std::string_view key) {
  const auto* const values = record.Get<std::vector<T>>(key);
  return values ? *values : std::vector<T>();
}

}  // namespace

void QueueIn::operator()(int16_t value) { side == Of::Server ? shortValues.push_back(value) : Enqueue(value, 2); }

void QueueIn::operator()(int32_t value) { Enqueue(value, 4); }

void QueueIn::Enqueue(int32_t value, int bytes) {
  while (bytes-- > 0) byteValues.push_back(static_cast<uint8_t>(value >> 8 * bytes));
}

Bytes QueueIn::ToJavaReverseBitBytes() const {
  Bytes packed(1 + (boolValues.size() + PerByte - 1) / PerByte);
  packed[0] = static_cast<uint8_t>(packed.size() - 1);
  for (size_t i = 0; i < boolValues.size(); ++i)
    if (boolValues[i]) packed[1 + i / PerByte] |= static_cast<uint8_t>(First >> i % PerByte);
  packed.insert(packed.end(), byteValues.begin(), byteValues.end());
  return packed;
}

void QueueIn::PutInto(GameObject& record, const QueueKeys& keys) const {
  record.Put(keys.booleans, boolValues).Put(keys.bytes, byteValues).Put(keys.shorts, shortValues);
}

QueueOut::QueueOut(std::span<const uint8_t> packed) : shortsAmongBytes(true) {
  ByteReader reader(packed);
  for (const uint8_t flags : reader.Raw(reader.U8()))
    for (size_t i = 0; i < PerByte; ++i) booleanValues.push_back(flags & First >> i);
  const auto bytes = reader.Raw(reader.Left());
  byteValues.assign(bytes.begin(), bytes.end());
  isShort = reader.Failed();
}

QueueOut::QueueOut(const GameObject& record, const QueueKeys& keys)
    : booleanValues(Values<bool>(record, keys.booleans)),
      byteValues(record.GetBytes(keys.bytes)),
      shortValues(Values<int16_t>(record, keys.shorts)) {}

int16_t QueueOut::DequeueShort() {
  if (!shortsAmongBytes) return Next(shortValues, shortOutIndex);
  const int high = DequeueLeftAlignByte();
  return static_cast<int16_t>(high << 8 | DequeueLeftAlignByte());
}

int32_t QueueOut::DequeueInt() {
  uint32_t whole = 0;
  for (int i = 0; i < 4; ++i) whole = whole << 8 | DequeueLeftAlignByte();
  return static_cast<int32_t>(whole);
}
