// The records of a fight on the wire: flags, bytes and 16-bit numbers, each in the order of its fields. A record goes
// through its fields once, whether it is written or read:
//   queue(UpClientClock);
// What clients tell is packed into bytes, what the server tells are three arrays.
#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "engine/net/game_object.h"

// The members of the server's arrays.
struct QueueKeys {
  std::string_view booleans = "b", bytes = "ar", shorts = "s";
};

class QueueIn {
 public:
  enum class Of : bool { Client, Server };
  explicit QueueIn(Of side) : side(side) {}
  void operator()(bool flag) {
    if (boolInIndex == boolValues.size()) boolValues.resize(boolInIndex + 8);
    boolValues[boolInIndex++] = flag;
  }
  void operator()(uint8_t value) { byteValues.push_back(value); }
  void operator()(int16_t value);
  void operator()(int32_t value) { Enqueue(value, 4); }
  void operator()(int64_t value) { Enqueue(value, 8); }
  void operator()(double value) { Enqueue(std::bit_cast<int64_t>(value), 8); }
  template <class T>
  void operator()(const std::vector<T>& values) {
    for (const T value : values) (*this)(value);
  }
  void operator()(auto) = delete;  // a number's type is its width

  static QueueIn test();                // one of each, for developers: its bytes are in the log
  Bytes ToJavaReverseBitBytes() const;  // a client's: how many bytes of flags, the first one highest; the flags; bytes
  void PutInto(GameObject& record, const QueueKeys& keys = {}) const;  // the server's

 private:
  void Enqueue(int64_t value, int bytes);  // the highest one first
  Of side;
  std::vector<bool> boolValues;  // in groups of eight
  size_t boolInIndex = 0;        // of the next one
  Bytes byteValues;
  std::vector<int16_t> shortValues;
};

class QueueOut {
 public:
  explicit QueueOut(std::span<const uint8_t> packed);
  explicit QueueOut(const GameObject& record, const QueueKeys& keys = {});
  void operator()(bool& flag) { flag = DequeueBit(); }
  void operator()(uint8_t& value) { value = DequeueLeftAlignByte(); }
  void operator()(int16_t& value) { value = DequeueShort(); }
  void operator()(int32_t& value) { value = DequeueInt(); }

  bool IsShort() const { return isShort; }  // it ended too early, and what was read then is 0
  bool IsAtEnd() const { return !isShort && byteOutIndex == byteValues.size(); }

 private:
  bool DequeueBit() { return Next(booleanValues, boolOutIndex); }
  uint8_t DequeueLeftAlignByte() { return Next(byteValues, byteOutIndex); }
  int16_t DequeueShort();
  int32_t DequeueInt();
  template <class T>
  T Next(const std::vector<T>& values, size_t& index) {
    if (index < values.size()) return values[index++];
    isShort = true;
    return {};
  }
  std::vector<bool> booleanValues;
  Bytes byteValues;
  std::vector<int16_t> shortValues;
  size_t boolOutIndex = 0, byteOutIndex = 0, shortOutIndex = 0;
  bool shortsAmongBytes = false, isShort = false;
};
