/*
 * Turns a rule's Desc into lines: "a&&b" gives a and b on two lines. An unknown id gives an empty
 * text.
 */
#include "data/TextRows.h"

#include "data/GameCache.h"

std::string Ruleread::Text() const {
  std::string text;
  const std::vector<std::string_view> lines = Split(Desc, "&");
  for (size_t i = 0; i < lines.size(); ++i)
    if (!lines[i].empty()) text.append(i ? "\n" : "").append(lines[i]);
  return text;
}

std::string Ruleread::TextOf(int id) {
  const Ruleread* const rule = GameCache::Ruleread.Find(id);
  return rule ? rule->Text() : "";
}
