// Errors on demand: {"on":"11:3","do":"refuse","msg":"房间已满","times":1}. Those on "connect" (refuse, hang) hold
// until all rules are cleared.
#pragma once

#include <list>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"

struct Rule {
  std::string on;    // passport, file:<path>, http:<command>, connect, <command>:<tp>, push:<command>, any
  std::string verb;  // what stands before the colon of "do"
  std::string argument;
  std::string msg;
  int times = 1;  // -1: always
  double Number() const;
  bool Is(std::string_view name) const { return verb == name; }
};

class Rules {
 public:
  void Add(const Json& rule);  // one, or a list
  void Clear() { rules.clear(); }
  // The first rule for this occasion; it is used up by that.
  std::optional<Rule> Take(std::string_view occasion);
  const Rule* Find(std::string_view occasion) const;

 private:
  std::list<Rule> rules;
};
