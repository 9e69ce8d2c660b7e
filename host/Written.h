// What players write, measured at the door: names, passwords, lines of chat.
#pragma once

#include <optional>
#include <string>

class Json;

namespace host {

// Without blanks around it. Nothing when it has more than `most` characters, or one that no keyboard writes: a line
// break, a zero, one that turns what follows round.
std::optional<std::string> Written(const Json& text, size_t most);
// A player's or an account's; nothing when it is empty, too. What others see of him stands in one text, between ";".
std::optional<std::string> WrittenName(const Json& text, size_t most);

}  // namespace host
