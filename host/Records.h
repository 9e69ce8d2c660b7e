// The records of events, each with a progress, a list of claims and a third text, and what counts for them. A client
// learns of all that changed in one go, after whatever changed it.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace host {

class Game;
class Purse;
struct Player;

struct EventRecord {
  std::string candraw, hasdraw, otherparam;

  static EventRecord Of(const Player& player, int event);
  // Keeps what differs, and tells it.
  void Put(Purse& purse, int event) const;
};

// "1,5,12": one more id in a list of claims.
std::string Added(const std::string& list, std::string_view id);

// The counters of running events and open levels: tells the player how they are now.
void TellProgress(Purse& purse);

}  // namespace host
