#include "host/Host.h"

#include "host/Game.h"
#include "host/Link.h"
#include "host/Web.h"

using asio::ip::tcp;

static tcp::endpoint Here(int port) { return {asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)}; }

Host::Host(asio::io_context& loop, const Options& options)
    : loop(loop),
      state(options.database),
      game(std::make_unique<Game>(*this)),
      files(options.files),
      web(loop, Here(options.httpPort)),
      logic(loop, Here(options.logicPort)) {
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
    const auto rule = rules.Take("connect");
    if (rule && rule->Is("hang")) return;  // nobody is let in any more
    if (!fault && !rule) {
      const auto link = std::make_shared<Link>(*this, std::move(socket));
      links.insert(link);
      link->Start();
    }
    AcceptLogic();
  });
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
