#include "data/TextRows.h"

#include "data/GameCache.h"

std::string Ruleread::Text() const {
  std::string text;
  for (const std::string_view line : Split(Desc, "&"))
    if (!line.empty()) text.append(text.empty() ? "" : "\n").append(line);
  return text;
}

std::string Ruleread::TextOf(int id) {
  const Ruleread* const rule = GameCache::Ruleread.Find(id);
  return rule ? rule->Text() : "";
}
