/*
 * Opens the ports for web and logic clients, accepts them on one event loop and owns what they
 * share: rules, state, game and links. The constructor loads the tables, takes both ports and
 * begins to accept; a logic client becomes a Link that stays in links until it closes. Changes run
 * inside Together, which holds back what links write until the state has kept them, and timers
 * from After run their calls the same way. SetRules ends with Listen, which opens or shuts the
 * logic port.
 */
#include "host/Host.h"

#include <fcntl.h>

#include "data/DataTables.h"
#include "data/GameCache.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "host/FightServer.h"
#include "host/Game.h"
#include "host/Link.h"
#include "host/Neighbours.h"
#include "host/Web.h"

namespace host {

using asio::ip::tcp;

// Prices, rewards and conditions are asked of the game itself.
static void LoadTables(const std::string& folder) {
  const auto bundle = Bundle::Open(folder + "/Data/Data.rs");
  if (!bundle) throw std::runtime_error("no tables: --files or --tables names the folder that a build ships");
  const auto textOf = [&](std::string_view name) {
    return bundle->Has(name) ? std::optional(bundle->Text(name)) : std::nullopt;
  };
  GameCache::DataAssetBundle = bundle;
  if (const auto fault = DataTables::Load(textOf)) LogError("{}:{}: {}", fault->asset, fault->line, fault->what);
}

tcp::endpoint Host::Here(int port) const { return {asio::ip::make_address_v4(machine), static_cast<uint16_t>(port)}; }

std::string Host::Address() const { return Format("{}:{}", machine, httpPort); }

// Tries the port kept from the last time, if the same one was wanted then, next the wanted one, at
// last 0, for which the system picks one. If 8100 was taken and 8123 came instead, the next start
// tries 8123, 8100, 0; with 8200 wanted it tries 8200, 0.
int Host::Take(const char* name, int wanted, const std::function<int(int)>& listen) {
  Json kept = state.Shared("ports");
  const Json& before = kept[name];
  std::vector<int> ports{wanted, 0};
  if (before["wanted"].Int(-1) == wanted) ports.insert(ports.begin(), before["port"].Int());
  for (const int port : ports) {
    try {
      const int got = listen(port);
      if (got != wanted && got != before["port"].Int())
        state.Share("ports", kept.Set(name, Json::Of({{"wanted", wanted}, {"port", got}})));
      return got;
    } catch (const asio::system_error& fault) {
      // Only a port in use leads to the next try. With 0, the last one, a failure is thrown on, so
      // the loop doesn't run out.
      if (port == 0 || fault.code() != asio::error::address_in_use) throw;
    }
  }
  return 0;
}

// Whom this process starts has no part in its sockets: the port would stay taken after its end.
static int Open(asio::ip::tcp::acceptor& acceptor, const tcp::endpoint& at) {
  acceptor = tcp::acceptor(acceptor.get_executor(), at);
  fcntl(acceptor.native_handle(), F_SETFD, FD_CLOEXEC);
  return acceptor.local_endpoint().port();
}

// Game and FightServer are built before links, files and the sockets, and before the tables are
// loaded, so their constructors can't count on these.
Host::Host(asio::io_context& loop, const Options& options)
    : loop(loop),
      machine(options.machine),
      plain(options.plain),
      state(options.database, options.newcomers),
      game(std::make_unique<Game>(*this)),
      fights(std::make_unique<FightServer>(*this, options.fightPort)),
      files(options.files),
      takesRules(options.takesRules),
      web(loop),
      logic(loop),
      crowd(loop) {
  LoadTables(options.tables.empty() ? files : options.tables);
  httpPort = Take("http", options.httpPort, [this](int port) { return Open(web, Here(port)); });
  logicPort = Take("logic", options.logicPort, [this](int port) { return Open(logic, Here(port)); });
  AcceptWeb();
  AcceptLogic();
}

Host::~Host() = default;

void Host::AcceptWeb() {
  web.async_accept([this](const asio::error_code& fault, tcp::socket socket) {
    asio::error_code gone;
    // gone is set by the call to its left and so comes last: a client that left already has no
    // address and is no guest.
    if (!fault && socket.remote_endpoint(gone).address() != Here(0).address() && !gone)
      guestAt = std::chrono::steady_clock::now();
    if (!fault) std::make_shared<Web>(*this, std::move(socket))->Start();
    AcceptAgain(fault, &Host::AcceptWeb);
  });
}

void Host::AcceptAgain(const asio::error_code& fault, void (Host::*accept)()) {
  constexpr double Pause = 0.5;
  if (!fault) return (this->*accept)();
  After(Pause, [this, accept] { (this->*accept)(); });
}

void Host::AcceptLogic() {
  logic.async_accept([this](const asio::error_code& fault, tcp::socket socket) {
    // Listen closed the acceptor and sets up the next accept itself, if there is to be one; going
    // on here would make a second chain of accepts.
    if (fault == asio::error::operation_aborted) return;
    if (!fault) {
      const auto link = std::make_shared<Link>(*this, std::move(socket));
      links.insert(link);
      link->Start();
    }
    AcceptAgain(fault, &Host::AcceptLogic);
  });
}

// Who is connected stays.
void Host::Listen() {
  const Rule* const rule = rules.Find("connect");
  const std::string how = rule ? rule->verb : "";
  // SetRules comes here after each change of rules; without this return the port would be opened
  // anew, and those waiting in its queue dropped.
  if (how == closed) return;
  closed = how;
  asio::error_code none;
  crowd.close(none);
  logic.close(none);
  if (how == "refuse") return;
  Open(logic, Here(logicPort));
  if (how.empty()) return AcceptLogic();
  // Nobody is taken from the queue, and one fills it.
  listen(logic.native_handle(), 0);
  crowd.connect(Here(logicPort), none);
}

void Host::SetRules(const Json& more) {
  if (more.IsNull())
    rules.Clear();
  else
    rules.Add(more);
  if (rules.Take("names")) CallEverybodyLong();
  if (const std::optional<Rule> clock = rules.Take("clock")) {
    SetAhead(clock->Number());
    // A copy, since a link that closes meanwhile erases itself from links.
    for (const auto& link : std::set(links)) game->TellTime(*link);
    game->PassTime();
  }
  Listen();
}

void Host::After(double seconds, std::function<void()> call) {
  const Rule* const hurry = rules.Find("later");
  // A "later" of 10 makes 2 seconds out of 20. The floor of 0.1 keeps zero out of the division and
  // stretches a pause tenfold at most.
  const std::chrono::duration<double> pause(seconds / (hurry ? std::max(0.1, hurry->Number()) : 1));
  const auto timer = std::make_shared<asio::steady_timer>(loop);
  timer->expires_after(std::chrono::duration_cast<std::chrono::steady_clock::duration>(pause));
  timer->async_wait([this, timer, call = std::move(call)](const asio::error_code& fault) {
    if (!fault) Together(call);
  });
}

void Host::Together(const std::function<void()>& change) {
  // Within a change, another one simply joins it: the outermost call keeps and sends.
  if (holds) return change();
  holds = true;
  try {
    state.Together(change);
  } catch (...) {
    holds = false;
    held.clear();
    throw;
  }
  // Cleared before the writes, or HoldsBack would catch them again; held is emptied first, so that
  // nothing added meanwhile disturbs the loop.
  holds = false;
  for (auto& [link, message] : std::exchange(held, {})) link->Write(std::move(message));
}

bool Host::HoldsBack(Link& link, Bytes& message) {
  if (holds) held.emplace_back(link.shared_from_this(), std::move(message));
  return holds;
}

bool Host::ExpectsGuests() const {
  constexpr auto Patience = std::chrono::minutes(5);  // who is new has a name and a password to think of
  return guestAt && std::chrono::steady_clock::now() - *guestAt < Patience;
}

Link* Host::LinkOf(int role) {
  for (const auto& link : links)
    if (link->player && link->player->id == role) return link.get();
  return nullptr;
}

}  // namespace host
