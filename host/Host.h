// The stand-in servers: passport, resources, login server, logic server. One process, one event loop.
#pragma once

#include <asio.hpp>

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "host/Rules.h"
#include "host/State.h"
#include "net/Frames.h"

namespace host {

class FightServer;
class Game;
class Link;

class Host {
 public:
  struct Options {
    int httpPort = 8100, logicPort = 9000, fightPort = 0;  // 0: any free one
    std::string machine = "127.0.0.1";  // how clients reach this one; by that address nobody else does
    std::string database = ":memory:";
    std::string files;        // what is served as resources; empty: none
    std::string tables;       // the folder with the game's own tables; empty: `files`
    bool newcomers = false;   // new roles have neither a name nor lessons behind them
    bool takesRules = false;  // from whoever sends them
    bool plain = false;       // the fight server tells and takes nothing that not every one does
  };
  Host(asio::io_context& loop, const Options& options);
  ~Host();

  asio::io_context& loop;
  const std::string machine;
  const bool plain;
  Rules rules;
  State state;
  std::unique_ptr<Game> game;
  std::unique_ptr<FightServer> fights;
  std::set<std::shared_ptr<Link>> links;
  int httpPort, logicPort;
  std::string Address() const;  // of the passport
  asio::ip::tcp::endpoint Here(int port) const;
  // Listens at the wanted port by `listen`, which returns the one that it got. Another program may have it: then a free
  // one takes its place for good, so that clients find these servers again after they started anew.
  int Take(const char* name, int wanted, const std::function<int(int)>& listen);
  std::string files;
  bool takesRules;
  std::deque<std::pair<std::string, std::string>> texts;  // that clients put here, with their addresses; the last ones

  // One more rule, or a list of them; null clears them all.
  void SetRules(const Json& more);
  void After(double seconds, std::function<void()> call);
  // All that `change` saves is kept at once, and then everybody hears of it; or nothing is, nobody does, and this
  // throws.
  void Together(const std::function<void()>& change);
  bool HoldsBack(Link& link, Bytes& message);
  Link* LinkOf(int role);  // null when the player is away
  // On other machines, who were heard of lately: at the login nobody has a link.
  bool ExpectsGuests() const;

 private:
  void AcceptWeb();
  void AcceptLogic();
  // After a moment when there was no room for one more: it would fail again at once.
  void AcceptAgain(const asio::error_code& fault, void (Host::*accept)());
  void Listen();
  asio::ip::tcp::acceptor web, logic;
  asio::ip::tcp::socket crowd;  // waits where a client would
  bool holds = false;
  std::vector<std::pair<std::shared_ptr<Link>, Bytes>> held;  // until it is kept
  std::string closed;                                         // how the logic server lets nobody in; empty when it does
  std::optional<std::chrono::steady_clock::time_point> guestAt;  // asked the last time
};

}  // namespace host
