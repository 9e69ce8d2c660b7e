// Composite values among the bytes of a message; two kinds of vectors also as members of a server's objects. Reading
// past the end, or a list that can't be there, fails as the bytes do. Writing one that is too long throws.
#pragma once

#include "engine/base/maths.h"
#include "engine/net/game_object.h"
#include "fight/link/FighterMessages.h"

class ByteReader;
class ByteWriter;

class ByteArrayExpand {
 public:
  using MapColours = std::vector<MapIndexMessage::UGCIndexToColorAndMark>;

  // Behind their number in 16 bits
  static void WriteBytes_UShort(ByteWriter& bytes, std::span<const uint8_t> value);
  static std::span<const uint8_t> ReadBytes_UShort(ByteReader& bytes);
  static void WriteByteArray(ByteWriter& bytes, const ByteWriter& value);
  static ByteReader ReadByteArray(ByteReader& bytes);
  static void WriteString(ByteWriter& bytes, const std::string& value);
  static std::string ReadString(ByteReader& bytes);
  static void WriteShortArray(ByteWriter& bytes, const std::vector<int16_t>& value);
  static std::vector<int16_t> ReadShortArray(ByteReader& bytes);
  // In 32 bits
  static void WriteIntArray(ByteWriter& bytes, const std::vector<int32_t>& value);
  static std::vector<int32_t> ReadIntArray(ByteReader& bytes);
  static void WriteDictionaryOfMap(ByteWriter& bytes, const MapColours& value);
  static MapColours ReadDictionaryOfMap(ByteReader& bytes);  // each index once

  static void WriteVector2(ByteWriter& bytes, Vec2 value);
  static Vec2 ReadVector2(ByteReader& bytes);
  static void WriteVector3(ByteWriter& bytes, Vec3 value);
  static Vec3 ReadVector3(ByteReader& bytes);
  static void WriteVector4(ByteWriter& bytes, Vec4 value);
  static Vec4 ReadVector4(ByteReader& bytes);
  static void WriteIntVector2(ByteWriter& bytes, glm::ivec2 value);
  static glm::ivec2 ReadIntVector2(ByteReader& bytes);
  static void WriteIntVector4(ByteWriter& bytes, glm::ivec4 value);
  static glm::ivec4 ReadIntVector4(ByteReader& bytes);
  static void WriteUIVector2(ByteWriter& bytes, Vec2 value);  // its whole part, in 16 bits
  static Vec2 ReadUIVector2(ByteReader& bytes);
  static void WriteEulerAngles(ByteWriter& bytes, Vec3 degrees);  // in steps of one and a half degrees
  static Vec3 ReadEulerAngles(ByteReader& bytes);

  static void WriteUIVector2(GameObject& object, Vec2 value);
  static Vec2 ReadUIVector2(const GameObject& object);
  static void WriteVector3(GameObject& object, Vec3 value);
  static Vec3 ReadVector3(const GameObject& object);
};
