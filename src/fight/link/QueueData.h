// A queue of flags that numbers go through. Of each number the highest bit comes first.
#pragma once

#include <bit>

#include "fight/link/ArrayAction.h"

class QueueData {
 public:
  using Bools = ArrayAction::Bools;

  template <class T>
    requires std::is_arithmetic_v<T>
  QueueData& Enqueue(T value);
  template <class T>
  QueueData& Enqueue(const std::vector<T>& values) {
    for (const T value : values) Enqueue(value);
    return *this;
  }
  // As many bits as the largest value needs.
  QueueData& EnqueueForMax(int32_t value, int32_t max);
  QueueData& Enqueue(const std::vector<int32_t>& values, int32_t max);
  // The first bits of the bytes, from the lowest one on; the last of them is the first in the queue.
  QueueData& ReverseEnqueue(const Bytes& bytes, size_t bitCount);

  bool DequeueBit();  // false when there is none
  Bools DequeueBit(size_t len);
  uint8_t DequeueRightAlignByte();  // the first flag is the lowest bit
  uint8_t DequeueLeftAlignByte();
  // Near the end of the queue, of as many bits as there are.
  int16_t DequeueShort();
  int32_t DequeueInt();
  int64_t DequeueLong();
  double DequeueDouble();
  int32_t DequeueIntForMax(int32_t max);
  // Fewer when the queue ends before.
  Bytes DequeueRightAlignByteArray(size_t len);
  Bytes DequeueLeftAlignByteArray(size_t len);
  std::vector<int16_t> DequeueShortArray(size_t len);
  std::vector<int32_t> DequeueIntArray(size_t len);
  std::vector<int32_t> DequeueIntArrayForMax(size_t len, int32_t max);
  std::vector<int64_t> DequeueLongArray(size_t len);
  std::vector<double> DequeueDoubleArray(size_t len);

  const Bools& ToBoolArray() const;
  Bytes ToRightAlignByteArray() const;  // whole bytes only
  static QueueData FromRightAlignByteArray(std::span<const uint8_t> bytes);

 private:
  void Add(uint64_t value, size_t bits);
  uint64_t Number(size_t bits);
  auto Several(size_t len, auto next);
  Bools boolValues;
};

template <class T>
  requires std::is_arithmetic_v<T>
QueueData& QueueData::Enqueue(T value) {
  if constexpr (std::is_same_v<T, bool>)
    boolValues.push_back(value);
  else if constexpr (std::is_same_v<T, double>)
    Add(std::bit_cast<uint64_t>(value), 64);
  else
    Add(static_cast<uint64_t>(value), sizeof(T) * 8);
  return *this;
}
