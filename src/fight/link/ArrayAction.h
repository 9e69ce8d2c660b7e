// Bytes as flags, one for each bit, and back. Left begins with the lowest bit of a byte, right with the highest. What
// needs more flags than there are throws std::out_of_range, what would lose some std::invalid_argument.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<uint8_t>;

class ArrayAction {
 public:
  using Bools = std::vector<bool>;
  using ArrayAction22 = ArrayAction;  // as some patches call it

  template <class T>
  static std::vector<T> Join(std::vector<T> a, const std::vector<T>& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
  }
  template <class T>
  static std::vector<T> Reverse(std::vector<T> a) {
    std::reverse(a.begin(), a.end());
    return a;
  }

  static Bools ByteToLeftBools(uint8_t b);
  static Bools ByteToRightBools(uint8_t b);
  static Bools ByteToBools(uint8_t b);
  static std::string ByteToLeftBoolsString(uint8_t b);  // "10000000" is 1
  static Bools BytesToLeftBools(std::span<const uint8_t> bytes);
  static Bools BytesToRightBools(std::span<const uint8_t> bytes);
  static Bools BytesToBools(std::span<const uint8_t> bytes);  // the last byte first
  static Bools BitConverterToLeftBools(int32_t value);
  static Bools BitConverterToRightBools(int32_t value);

  static uint8_t LeftBoolsToByte(const Bools& flags);
  static uint8_t RightBoolsToByte(const Bools& flags);
  // Groups of eight, each read whole.
  static Bytes LeftBoolsToBytes(const Bools& flags);
  static Bytes LeftBoolsToBytes(const Bools& flags, size_t len);
  static Bytes RightBoolsToBytes(const Bools& flags);
  static Bytes RightBoolsToBytes(const Bools& flags, size_t len);
  // Adds the groups that begin before `endIndex` to what is in the caller's bytes.
  static Bytes& RightBoolsToBytes(const Bools& flags, size_t startIndex, size_t endIndex, Bytes& bytes,
                                  size_t bytesStartIndex);

  static Bytes ReverseBit(const Bytes& bytes);
  static Bytes ReverseArrAndBit(const Bytes& bytes);

  // The last byte may have fewer flags than eight.
  static Bytes ToRightAlignByteArray(const Bools& flags);
  static Bools FromRightAlignByteArray(std::span<const uint8_t> bytes);
  static uint8_t DequeueRightAlignByte(const Bools& flags);
  // The first flag is the highest bit of the number, and of a short the low byte comes first. Those with 22 leave the
  // caller's flags as they are, the others reverse them.
  static uint8_t DequeueLeftAlignByte(Bools& flags);
  static uint8_t DequeueLeftAlignByte22(Bools flags);
  static Bytes DequeueShort(Bools& flags);
  static Bytes DequeueShort22(Bools flags);

  static Bytes UTF8ToBytes(std::string_view text);
  static std::string BytesToUTF8(std::span<const uint8_t> bytes);

  static std::string test();  // all of them on the bytes 1, 2, 3, for developers to look at
};
