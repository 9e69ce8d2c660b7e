// Errors on demand: {"on":"11:3","do":"refuse","msg":"房间已满","times":1}.
//
//   passport             down, endless, text:TEXT, without:KEY
//   file:PATH            404, cut, endless, late:SECONDS
//   http:COMMAND         down, endless, short, text:TEXT, refuse; 907 also queue:PLACE
//   connect              refuse, hang; both until all rules are cleared
//   COMMAND:TP, any      refuse, silent, late:SECONDS, twice, close, reset, stall, tp:NUMBER, without:KEY,
//                        length:NUMBER, body:TEXT, bytes (one at a time), glue (to what follows), echo (the request)
//   1:0                  also level:NUMBER, the role's from now on; days:NUMBER, since he was here last
//   2:0                  also rid; 14:1 also no-push, push-late:SECONDS, push-twice
//   push:COMMAND[:TP]    silent, h:TIME, skew:SECONDS, kick
//   clock                days:NUMBER, by which the servers' clock is ahead; from now on
//   later                hurry:TIMES, by which all comes sooner that takes its time here, such as robots and letters,
//                        or later, by a number below 1;
//                        until all rules are cleared
//   names                long: everybody's, and those of guilds; from now on
//   fight                seconds:LENGTH, also of what is paid; until all rules are cleared
//   fight:link           close: the next client that says something on its connection to the fight server
//   fight:up, fight:down net:DELAY,JITTER,LOST,TWICE,OVERTAKEN for packets of fights: milliseconds, then percent; until
//                        all rules are cleared
#pragma once

#include <list>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace host {

struct Rule {
  std::string on;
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

}  // namespace host
