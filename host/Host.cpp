#include "host/Host.h"

#include "data/DataTables.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"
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
  if (const auto fault = DataTables::Load(textOf)) LogError("{}:{}: {}", fault->asset, fault->line, fault->what);
}

static tcp::endpoint Here(int port) { return {asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)}; }

Host::Host(asio::io_context& loop, const Options& options)
    : loop(loop),
      state(options.database, options.newcomers),
      game(std::make_unique<Game>(*this)),
      fights(std::make_unique<FightServer>(*this, options.fightPort)),
      files(options.files),
      takesRules(options.takesRules),
      web(loop, Here(options.httpPort)),
      logic(loop, Here(options.logicPort)),
      crowd(loop) {
  LoadTables(options.tables.empty() ? files : options.tables);
  httpPort = web.local_endpoint().port();
  logicPort = logic.local_endpoint().port();
  AcceptWeb();
  AcceptLogic();
}

Host::~Host() = default;

void Host::AcceptWeb() {
  web.async_accept([this](const asio::error_code& fault, tcp::socket socket) {
    if (!fault) std::make_shared<Web>(*this, std::move(socket))->Start();
    AcceptWeb();
  });
}

void Host::AcceptLogic() {
  logic.async_accept([this](const asio::error_code& fault, tcp::socket socket) {
    if (fault == asio::error::operation_aborted) return;
    if (!fault) {
      const auto link = std::make_shared<Link>(*this, std::move(socket));
      links.insert(link);
      link->Start();
    }
    AcceptLogic();
  });
}

// Who is connected stays.
void Host::Listen() {
  const Rule* const rule = rules.Find("connect");
  const std::string how = rule ? rule->verb : "";
  if (how == closed) return;
  closed = how;
  asio::error_code none;
  crowd.close(none);
  logic.close(none);
  if (how == "refuse") return;
  logic = tcp::acceptor(loop, Here(logicPort));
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
    for (const auto& link : std::set(links)) game->TellTime(*link);
    game->PassTime();
  }
  Listen();
}

void Host::After(double seconds, std::function<void()> call) {
  const auto timer = std::make_shared<asio::steady_timer>(loop);
  timer->expires_after(
      std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<double>(seconds)));
  timer->async_wait([timer, call = std::move(call)](const asio::error_code& fault) {
    if (!fault) call();
  });
}

Link* Host::LinkOf(int role) {
  for (const auto& link : links)
    if (link->player && link->player->id == role) return link.get();
  return nullptr;
}

}  // namespace host
