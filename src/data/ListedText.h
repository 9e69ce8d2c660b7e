// The n-th piece of a text such as "3,20,7"; empty, or 0, when there are fewer.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/text.h"

inline std::string Piece(std::string_view text, std::string_view between, size_t index) {
  const auto pieces = Split(text, between);
  return index < pieces.size() ? std::string(pieces[index]) : std::string();
}
inline int NumberAt(std::string_view text, size_t index) { return ToInt(Piece(text, ",", index)); }
