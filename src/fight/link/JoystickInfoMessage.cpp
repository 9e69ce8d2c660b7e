/*
 * Writes sticks as plain runs of four-byte values, twelve bytes for one stick with its direction
 * and eight for a pair of states; reading has to follow the order of writing.
 */
#include "fight/link/JoystickInfoMessage.h"

void JoystickInfoMessage::Serialize(ByteWriter& writer) const {
  writer.I32(static_cast<int32_t>(joy));
  writer.F32(v.x);
  writer.F32(v.y);
}

void JoystickInfoMessage::Deserialize(ByteReader& reader) {
  joy = static_cast<JoystickState>(reader.I32());
  v.x = reader.F32();
  v.y = reader.F32();
}

void FightingMessage::Serialize(ByteWriter& writer) const {
  writer.I32(static_cast<int32_t>(j1));
  writer.I32(static_cast<int32_t>(j2));
}

void FightingMessage::Deserialize(ByteReader& reader) {
  j1 = static_cast<JoystickState>(reader.I32());
  j2 = static_cast<JoystickState>(reader.I32());
}
