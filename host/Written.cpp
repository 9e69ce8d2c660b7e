/*
 * Checks text that players write and gives it back trimmed, or nothing. WrittenName builds on
 * Written and adds the stricter rules for names.
 */
#include "host/Written.h"

#include "engine/base/json.h"
#include "engine/base/text.h"

namespace host {

std::optional<std::string> Written(const Json& text, size_t most) {
  constexpr std::string_view Turns[] = {"\u202a", "\u202b", "\u202c", "\u202d", "\u202e", "\u2066",
                                        "\u2067", "\u2068", "\u2069", "\u2028", "\u2029"};
  const std::string all = text.String();
  // Trimmed before the checks, so blanks at the ends neither count nor lead to a refusal.
  const std::string line(Trim(all));
  // Without the cast, bytes of multi-byte characters could be negative and pass for control
  // characters.
  const auto isControl = [](char byte) { return static_cast<uint8_t>(byte) < 0x20 || byte == 0x7f; };
  if (CharacterCount(line) > most || std::ranges::any_of(line, isControl) ||
      std::ranges::any_of(Turns, [&](std::string_view turn) { return Contains(line, turn); }))
    return {};
  return line;
}

std::optional<std::string> WrittenName(const Json& text, size_t most) {
  std::optional<std::string> name = Written(text, most);
  return name && (name->empty() || Contains(*name, ";")) ? std::nullopt : name;
}

}  // namespace host
