/*
 * Keeps a list of rules in the order they were added; Take uses up the first that fits an
 * occasion, while Find only looks.
 */
#include "host/Rules.h"

#include "engine/base/text.h"

namespace host {

double Rule::Number() const { return ParseFloat(argument).value_or(0); }

void Rules::Add(const Json& json) {
  if (json.IsArray()) {
    for (const Json& one : json) Add(one);
    return;
  }
  const std::string what = json["do"].String();
  const size_t colon = what.find(':');
  // Cut at the first colon: "late:2" becomes "late" and "2".
  rules.push_back({json["on"].String(), what.substr(0, colon), colon == what.npos ? "" : what.substr(colon + 1),
                   json["msg"].String(), json["times"].Int(1)});
}

const Rule* Rules::Find(std::string_view occasion) const {
  const auto rule = std::ranges::find(rules, occasion, &Rule::on);
  return rule == rules.end() ? nullptr : &*rule;
}

std::optional<Rule> Rules::Take(std::string_view occasion) {
  const auto rule = std::ranges::find(rules, occasion, &Rule::on);
  if (rule == rules.end()) return {};
  // Copied first, since erasing destroys it. Only counts above 0 run down.
  const Rule taken = *rule;
  if (rule->times > 0 && --rule->times == 0) rules.erase(rule);
  return taken;
}

}  // namespace host
