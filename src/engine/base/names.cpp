#include "engine/base/names.h"

#include "engine/base/text.h"

EnumMembers ReadMembers(std::string_view list) {
  EnumMembers members;
  int32_t next = 0;
  for (const std::string_view piece : Split(list, ",")) {
    const auto equals = piece.find('=');
    if (equals != piece.npos) next = ToInt(piece.substr(equals + 1));
    if (const std::string_view name = Trim(piece.substr(0, equals)); !name.empty()) members.emplace_back(name, next++);
  }
  return members;
}
