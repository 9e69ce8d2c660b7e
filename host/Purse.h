// One change to what a player has: money, things, experience and counters. All of it is kept at once, then he is told,
// with one push of each kind. The only way to money and things.
//
//   Purse purse(game, *link.player);
//   if (!purse.Pay(2, 30)) return link.Refuse("钻石不足");
//   purse.Give(20002, 1, 7);
//   purse.Count("cost", "2", 30);
//   purse.Keep(Purse::Shown);  // throws when it can't be kept, and then nothing has changed
//   link.Done();
//
// What isn't kept never happened.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "data/Rewards.h"
#include "engine/base/json.h"
#include "host/State.h"

namespace host {

class Game;
struct Counted;

class Purse {
 public:
  Purse(Game& game, Player& player) : game(game), player(player), before(player) {}
  ~Purse();
  Purse(const Purse&) = delete;

  Game& game;
  Player& player;

  // 1 gold, 2 diamonds, the other currencies and things by their items.
  int64_t Has(int item) const;
  bool Pay(int item, int num);  // false, and nothing changes, when he has less
  // For `days`; below 1 for ever. A term that still runs gets longer. For what he wears and owns for ever he gets
  // money.
  void Give(int item, int num, int days = 0);
  void Give(const std::vector<RewardShowData>& rewards);
  // In place of a thing: how a currency that isn't money is credited, such as the badge's experience.
  struct Credits {
    using Call = void (*)(Purse& purse, int num);
    Credits(int item, Call call);
  };
  std::vector<RewardShowData> Gained() const;  // money and things, so far
  void Experience(int more);                   // with the levels that it brings
  // A value of the profile (3), of the money's record (5) or another record of the login reply that the client learns
  // by a push of that number. Only what differs is told.
  void Info(std::string_view key, Json value);
  void Social(std::string_view key, Json value);
  void Record(int push, std::string_view key, Json value);
  // The client hears how a thing is now, such as that it is worn.
  void Touch(int item) { changed[item] = 0; }

  // Counters: "1,3;8,2" has an entry for each `what`; "#1" is the second number of "4,7,0"; without a `what` it is a
  // plain number. They rise for good, for today, and for whoever else registered OnCount.
  int Count(std::string_view key, std::string_view what = {}, int by = 1);
  void CountStyle(std::string_view key, int style, int by = 1);      // of a fight; -1 has what all of them make
  int Best(std::string_view key, std::string_view what, int value);  // the highest one so far
  void Config(std::string_view key, Json value);                     // sets one as it is

  // One more push: after money and things, before the counters.
  void Push(int command, Json push) { pushes.emplace_back(command, std::move(push)); }

  enum Tip { Silent, Shown, ByWindow };  // how the client shows what he got: the window that asked has a way of its own
  void Keep(Tip tip = Silent);
  // The same, and what he is to be told later, in this order.
  using Pushes = std::vector<std::pair<int, Json>>;
  Pushes KeepForLater(Tip tip = Silent);

 private:
  int Counts(Counted counted);
  Player before;
  bool kept = false, isReplaced = false;
  std::set<std::string> info, social, config, dayConfig;  // keys that have changed
  std::map<int, int> changed;                             // items, and how much money was gained
  std::map<int, Json> records;                            // by the push that tells them
  Pushes pushes;
};

// The value of an entry of a counter, or of a plain number.
int CounterOf(const std::string& text, std::string_view what);
// The same in another record of counters, which may have begun later.
void CountIn(Json& counters, const Counted& counted);

// Each box out of which a thing is chosen is a voucher for one.
int VouchersOf(const Player& player);

// A holding as pushes write it.
std::string ItemText(int id, const Holding& held);

}  // namespace host
