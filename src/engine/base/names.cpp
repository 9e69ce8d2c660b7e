/*
 * Turns the text of an enumeration's member list into pairs of name and number, and searches them
 * in order, so of two equal numbers the first name wins.
 */
#include "engine/base/names.h"

#include "engine/base/text.h"

EnumMembers ReadMembers(std::string_view list) {
  EnumMembers members;
  int32_t next = 0;
  for (const std::string_view piece : Split(list, ",")) {
    const auto equals = piece.find('=');
    // An explicit number restarts the count: "a = 3, b, c = 7" gives 3, 4 and 7.
    if (equals != piece.npos) next = ToInt(piece.substr(equals + 1));
    if (const std::string_view name = Trim(piece.substr(0, equals)); !name.empty()) members.emplace_back(name, next++);
  }
  return members;
}

std::string_view NameOf(const EnumMembers& members, int32_t number) {
  for (const auto& [name, value] : members)
    if (value == number) return name;
  return {};
}

std::optional<int32_t> NumberOf(const EnumMembers& members, std::string_view name) {
  for (const auto& [member, number] : members)
    if (member == name) return number;
  return {};
}
