/*
 * Writes and reads composite values of a message in a fixed order of fields, with nothing in the
 * bytes to tell their type, so both sides must make matching calls in the same order. Lists and
 * strings go behind their length. Writers of 16-bit lengths check them in Count, while readers of
 * lists pass through ReadList, which holds the length against the bytes that are left before it
 * makes room. A bad list is told through the reader's own failure, not by an exception from here.
 */
#include "fight/link/ByteArrayExpand.h"

#include <set>
#include <stdexcept>

#include "engine/base/text.h"
#include "engine/net/bytes.h"

namespace {

// Lengths of bytes and strings are read back unsigned, so 40000 may pass through the signed 16
// bits as -25536 and return whole. The number of shorts is read back signed, hence its lower
// limit.
constexpr size_t MostBytes = 0xffff, MostText = 0x8000, MostShorts = 0x7fff;

int16_t Count(size_t size, size_t most) {
  if (size > most) throw std::length_error(Format("{} values, {} can be told", size, most));
  return static_cast<int16_t>(size);
}

// Asks for one byte more than there is, which puts the reader into the same failure as a message
// that ended early.
void Fail(ByteReader& bytes) { bytes.Raw(bytes.Left() + 1); }

// Nothing when there can't be so many.
template <class T>
std::vector<T> ReadList(ByteReader& bytes, int32_t count, size_t size, auto read) {
  // The count is from the message and may be nonsense, so it is checked before the list is made.
  // Dividing what is left avoids an overflow that multiplying the count could bring: with 10 bytes
  // left, at most two numbers of four bytes are believed.
  if (count < 0 || static_cast<size_t>(count) > bytes.Left() / size) return Fail(bytes), std::vector<T>();
  std::vector<T> list(static_cast<size_t>(count));
  for (T& value : list) value = read();
  return list;
}

void Take(ByteReader& bytes, float& value) { value = bytes.F32(); }
void Take(ByteReader& bytes, int32_t& value) { value = bytes.I32(); }
void Put(ByteWriter& bytes, float value) { bytes.F32(value); }
void Put(ByteWriter& bytes, int32_t value) { bytes.I32(value); }

template <class Vector>
Vector ReadVector(ByteReader& bytes) {
  Vector value{0};
  // The components go in index order, x first, as WriteVector puts them. The type of a component
  // picks the Take, so one loop serves floats and whole numbers.
  for (int i = 0; i < Vector::length(); ++i) Take(bytes, value[i]);
  return value;
}
void WriteVector(ByteWriter& bytes, const auto& value) {
  for (int i = 0; i < value.length(); ++i) Put(bytes, value[i]);
}

}  // namespace

void ByteArrayExpand::WriteBytes_UShort(ByteWriter& bytes, std::span<const uint8_t> value) {
  bytes.I16(Count(value.size(), MostBytes));
  bytes.Raw(value);
}
std::span<const uint8_t> ByteArrayExpand::ReadBytes_UShort(ByteReader& bytes) { return bytes.Raw(bytes.U16()); }

void ByteArrayExpand::WriteByteArray(ByteWriter& bytes, const ByteWriter& value) {
  WriteBytes_UShort(bytes, value.bytes);
}
ByteReader ByteArrayExpand::ReadByteArray(ByteReader& bytes) { return ByteReader(ReadBytes_UShort(bytes)); }

void ByteArrayExpand::WriteString(ByteWriter& bytes, const std::string& value) {
  bytes.I16(Count(value.size(), MostText));
  bytes.Raw(value);
}
std::string ByteArrayExpand::ReadString(ByteReader& bytes) {
  const std::span<const uint8_t> text = ReadBytes_UShort(bytes);
  return {text.begin(), text.end()};
}

void ByteArrayExpand::WriteShortArray(ByteWriter& bytes, const std::vector<int16_t>& value) {
  bytes.I16(Count(value.size(), MostShorts));
  for (const int16_t number : value) bytes.I16(number);
}
std::vector<int16_t> ByteArrayExpand::ReadShortArray(ByteReader& bytes) {
  // ReadList gets the reader by reference and looks at what is left only when it runs, after the
  // count has been taken out.
  return ReadList<int16_t>(bytes, bytes.I16(), sizeof(int16_t), [&] { return bytes.I16(); });
}

void ByteArrayExpand::WriteIntArray(ByteWriter& bytes, const std::vector<int32_t>& value) {
  bytes.I32(static_cast<int32_t>(value.size()));
  for (const int32_t number : value) bytes.I32(number);
}
std::vector<int32_t> ByteArrayExpand::ReadIntArray(ByteReader& bytes) {
  return ReadList<int32_t>(bytes, bytes.I32(), sizeof(int32_t), [&] { return bytes.I32(); });
}

void ByteArrayExpand::WriteDictionaryOfMap(ByteWriter& bytes, const MapColours& value) {
  bytes.I32(static_cast<int32_t>(value.size()));
  for (const auto& [index, colour, mark] : value) bytes.I32(index), bytes.U8(colour), bytes.I16(mark);
}
ByteArrayExpand::MapColours ByteArrayExpand::ReadDictionaryOfMap(ByteReader& bytes) {
  // Four for the index, one for the colour and two for the mark, as written above. It must follow
  // a change of the entry, or the check of the count no longer fits.
  constexpr size_t Entry = 7;  // bytes
  std::set<int> known;
  return ReadList<MapColours::value_type>(bytes, bytes.I32(), Entry, [&] {
    // Braces evaluate from left to right, so the three reads keep the order of the bytes. As
    // arguments in round brackets they could come in another.
    const MapColours::value_type entry{bytes.I32(), bytes.U8(), bytes.I16()};
    // An index that comes twice spoils the whole message; neither entry is preferred.
    if (!known.insert(entry.index).second) Fail(bytes);
    return entry;
  });
}

void ByteArrayExpand::WriteVector2(ByteWriter& bytes, Vec2 value) { WriteVector(bytes, value); }
Vec2 ByteArrayExpand::ReadVector2(ByteReader& bytes) { return ReadVector<Vec2>(bytes); }
void ByteArrayExpand::WriteVector3(ByteWriter& bytes, Vec3 value) { WriteVector(bytes, value); }
Vec3 ByteArrayExpand::ReadVector3(ByteReader& bytes) { return ReadVector<Vec3>(bytes); }
void ByteArrayExpand::WriteVector4(ByteWriter& bytes, Vec4 value) { WriteVector(bytes, value); }
Vec4 ByteArrayExpand::ReadVector4(ByteReader& bytes) { return ReadVector<Vec4>(bytes); }
void ByteArrayExpand::WriteIntVector2(ByteWriter& bytes, glm::ivec2 value) { WriteVector(bytes, value); }
glm::ivec2 ByteArrayExpand::ReadIntVector2(ByteReader& bytes) { return ReadVector<glm::ivec2>(bytes); }
void ByteArrayExpand::WriteIntVector4(ByteWriter& bytes, glm::ivec4 value) { WriteVector(bytes, value); }
glm::ivec4 ByteArrayExpand::ReadIntVector4(ByteReader& bytes) { return ReadVector<glm::ivec4>(bytes); }

void ByteArrayExpand::WriteUIVector2(ByteWriter& bytes, Vec2 value) {
  // A value beyond 16 bits isn't held at the limit but loses its upper bits: 40000 is read back as
  // -25536.
  for (int i = 0; i < 2; ++i) bytes.I16(static_cast<int16_t>(Truncate(value[i])));
}
Vec2 ByteArrayExpand::ReadUIVector2(ByteReader& bytes) {
  const int16_t x = bytes.I16();
  return {x, bytes.I16()};
}

// The part behind the point isn't divided.
void ByteArrayExpand::WriteEulerAngles(ByteWriter& bytes, Vec3 degrees) {
  for (int i = 0; i < 3; ++i) {
    const float whole = std::trunc(degrees[i]);
    // 90 is sent as 60 and read back as 90; 450 is first brought down to 90. The fraction is added
    // after the division: 1.4 gives 0.4 + 0.67, so 1, which is read back as 1.5.
    bytes.U8(static_cast<uint8_t>(Truncate(degrees[i] - whole + std::fmod(whole, 360.0f) / 1.5f)));
  }
}
Vec3 ByteArrayExpand::ReadEulerAngles(ByteReader& bytes) {
  Vec3 degrees{0};
  for (int i = 0; i < 3; ++i) degrees[i] = static_cast<float>(bytes.U8()) * 1.5f;
  return degrees;
}

// The members keep the fraction, unlike the form of the same name for bytes, which cuts it off.
void ByteArrayExpand::WriteUIVector2(GameObject& object, Vec2 value) { object.Put("x", value.x).Put("y", value.y); }
Vec2 ByteArrayExpand::ReadUIVector2(const GameObject& object) { return {object.GetFloat("x"), object.GetFloat("y")}; }
void ByteArrayExpand::WriteVector3(GameObject& object, Vec3 value) {
  object.Put("x", value.x).Put("y", value.y).Put("z", value.z);
}
Vec3 ByteArrayExpand::ReadVector3(const GameObject& object) {
  return {object.GetFloat("x"), object.GetFloat("y"), object.GetFloat("z")};
}
