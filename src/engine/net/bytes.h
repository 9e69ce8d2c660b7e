// Big-endian byte streams with checked reads.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<uint8_t>;

class ByteWriter {
 public:
  void U8(uint8_t value) { bytes.push_back(value); }
  // Writes 1 for true, the one byte that ByteReader::Bool takes for true.
  void Bool(bool value) { U8(value); }
  void I16(int16_t value);
  void I32(int32_t value);
  void I64(int64_t value);
  void F32(float value);
  void F64(double value);
  void Raw(std::span<const uint8_t> values) { bytes.insert(bytes.end(), values.begin(), values.end()); }
  void Raw(std::string_view text);

  Bytes bytes;
};

// After a read past the end every value is 0 and Failed stays true.
class ByteReader {
 public:
  // Keeps a view and copies nothing: the bytes must outlive the reader and the spans that Raw
  // gives.
  explicit ByteReader(std::span<const uint8_t> bytes) : bytes(bytes) {}
  uint8_t U8();
  bool Bool() { return U8() == 1; }
  int16_t I16();
  // The cast keeps the bits: FF FE reads as -2 and becomes 65534.
  uint16_t U16() { return static_cast<uint16_t>(I16()); }
  int32_t I32();
  uint32_t U32() { return static_cast<uint32_t>(I32()); }
  int64_t I64();
  float F32();
  double F64();
  std::span<const uint8_t> Raw(size_t count);

  bool Failed() const { return failed; }
  // Raw keeps the position at or below the size, so this can't wrap below 0.
  size_t Left() const { return bytes.size() - position; }
  size_t Position() const { return position; }

 private:
  template <class T>
  T Read();
  std::span<const uint8_t> bytes;
  // Moves only in Raw, and only by a count that fits.
  size_t position = 0;
  bool failed = false;
};
