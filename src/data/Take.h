// Merging messages of the server into records.
#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/json.h"
#include "engine/base/log.h"

// A present key overwrites the value, a missing one keeps it. A value that can't be read is logged and keeps it too.
template <class T>
bool Take(const Json& data, std::string_view key, T& value) {
  const Json* const found = data.Find(key);
  if (!found) return false;
  if constexpr (std::is_same_v<T, std::string>) {
    value = found->String();
  } else {
    constexpr int64_t Unreadable = std::numeric_limits<int64_t>::min();
    const int64_t number = found->IsBool() ? found->Bool() : found->Long(Unreadable);
    if (number == Unreadable) {
      LogWarning("{} can't be {}", key, found->Text());
      return false;
    }
    value = static_cast<T>(number);
  }
  return true;
}

// The items of a list that comes as such or as a text.
inline Json::Array ListUnder(const Json& data, std::string_view key) {
  const Json& list = data[key];
  return (list.IsText() ? Json::Parse(list.String()).value_or(Json()) : list).Items();
}
