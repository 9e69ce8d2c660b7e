/*
 * Turns numbers into big-endian bytes and back. A writer casts the value to unsigned bits of the
 * same width and appends them from the highest byte down; a reader takes that many bytes through
 * Raw, which holds the bounds check, and shifts them together again.
 */
#include "engine/net/bytes.h"

#include <bit>
#include <type_traits>

template <class T>
static void Append(Bytes& bytes, T value) {
  for (int shift = static_cast<int>(sizeof(T)) * 8 - 8; shift >= 0; shift -= 8)
    bytes.push_back(static_cast<uint8_t>(value >> shift));
}

void ByteWriter::I16(int16_t value) { Append(bytes, static_cast<uint16_t>(value)); }
void ByteWriter::I32(int32_t value) { Append(bytes, static_cast<uint32_t>(value)); }
void ByteWriter::I64(int64_t value) { Append(bytes, static_cast<uint64_t>(value)); }
void ByteWriter::F32(float value) { Append(bytes, std::bit_cast<uint32_t>(value)); }
void ByteWriter::F64(double value) { Append(bytes, std::bit_cast<uint64_t>(value)); }
void ByteWriter::Raw(std::string_view text) { bytes.insert(bytes.end(), text.begin(), text.end()); }

// The count is compared with what is left, not added to the position, so a huge one can't
// overflow. A failed read doesn't move the position.
std::span<const uint8_t> ByteReader::Raw(size_t count) {
  if (failed || count > Left()) {
    failed = true;
    return {};
  }
  position += count;
  return bytes.subspan(position - count, count);
}

template <class T>
T ByteReader::Read() {
  std::make_unsigned_t<T> value = 0;
  // Bytes 01 02 give 0x01, then 0x0102. After a failure the span is empty, so the value stays 0.
  for (const uint8_t byte : Raw(sizeof(T))) value = static_cast<std::make_unsigned_t<T>>(value << 8 | byte);
  return static_cast<T>(value);
}

uint8_t ByteReader::U8() { return Read<uint8_t>(); }
int16_t ByteReader::I16() { return Read<int16_t>(); }
int32_t ByteReader::I32() { return Read<int32_t>(); }
int64_t ByteReader::I64() { return Read<int64_t>(); }
float ByteReader::F32() { return std::bit_cast<float>(I32()); }
double ByteReader::F64() { return std::bit_cast<double>(I64()); }
