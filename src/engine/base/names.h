// Enumerations whose members can be read and shown by name.
//
//   ENUM(TbItemType, 装备 = 1, 道具, 货币)
//   EnumName(TbItemType::道具)              "道具"
//   EnumNamed<TbItemType>("道具")
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#define ENUM(name, ...)                      \
  enum class name : int32_t { __VA_ARGS__ }; \
  inline std::string_view MembersOf(name) { return #__VA_ARGS__; }

using EnumMembers = std::vector<std::pair<std::string_view, int32_t>>;
// From the text between the braces: "a = 3, b, c = 7".
EnumMembers ReadMembers(std::string_view list);

std::string_view NameOf(const EnumMembers& members, int32_t number);  // empty when the number has no name
std::optional<int32_t> NumberOf(const EnumMembers& members, std::string_view name);

// In their order of declaration.
template <class E>
const EnumMembers& MembersOfEnum() {
  static const EnumMembers members = ReadMembers(MembersOf(E{}));
  return members;
}
template <class E>
std::string_view EnumName(E value) {
  return NameOf(MembersOfEnum<E>(), static_cast<int32_t>(value));
}
template <class E>
std::optional<E> EnumNamed(std::string_view name) {
  const auto number = NumberOf(MembersOfEnum<E>(), name);
  return number ? std::optional(static_cast<E>(*number)) : std::nullopt;
}
