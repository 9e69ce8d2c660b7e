/*
 * Merges a server message into the stored state of one event, leaving alone the texts that the
 * message doesn't bring.
 */
#include "data/CommonActivityData.h"

#include "engine/base/json.h"

void CommonActivityData::RefreshData(int id, const std::optional<std::string>& can,
                                     const std::optional<std::string>& has, const std::optional<std::string>& other) {
  constexpr int ClearedByEmptyText = 15;
  ID = id;
  const auto take = [&](std::string& text, const std::optional<std::string>& value) {
    // For event 15 an empty text is a real value that wipes the old one; for others it counts as
    // no news.
    if (value && (!value->empty() || id == ClearedByEmptyText)) text = *value;
  };
  take(canDraw, can);
  take(hasDraw, has);
  take(otherparm, other);
}

void CommonActivityData::RefreshData(int id, const Json& message) {
  const auto text = [&](std::string_view key) {
    const Json* const value = message.Find(key);
    // Keeps a missing key apart from an empty text, which the other RefreshData needs for event
    // 15.
    return value ? std::optional(value->String()) : std::nullopt;
  };
  RefreshData(id, text("candraw"), text("hasdraw"), text("otherparam"));
}
