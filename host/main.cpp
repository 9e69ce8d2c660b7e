#include <fcntl.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <thread>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "host/Host.h"
#include "host/Rendezvous.h"

namespace {

// One host for each state: a file beside it is locked as long as one runs, and says where that is.
class Only {
 public:
  explicit Only(const std::string& state) : name(state + ".runs") {
    if (state == host::Host::Options().database) return;
    file = open(name.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    isFirst = file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0;
    if (file >= 0 && isFirst && ftruncate(file, 0) != 0) LogWarning("can't write {}", name);
  }
  bool IsFirst() const { return isFirst; }
  void Say(const std::string& address) const {
    if (file >= 0 && write(file, address.data(), address.size()) < 0) LogWarning("can't write {}", name);
  }
  // Where the other one runs; it may be about to begin.
  std::string Other() const {
    std::string address;
    for (int i = 0; i < 100 && address.empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(i ? 100 : 0));
      std::getline(std::ifstream(name), address);
    }
    return address;
  }
  // Whoever plays there needs it, also before he has logged in. The lock goes with his client.
  void Keep() const {
    struct flock part{.l_type = F_RDLCK, .l_whence = SEEK_SET};
    fcntl(file, F_SETFD, 0);
    fcntl(file, F_OFD_SETLK, &part);
  }
  bool IsKept() const {
    struct flock whole{.l_type = F_WRLCK, .l_whence = SEEK_SET};
    return fcntl(file, F_OFD_GETLK, &whole) == 0 && whole.l_type != F_UNLCK;
  }

 private:
  const std::string name;
  int file = -1;
  bool isFirst = true;
};

void Open(const host::Host& host) {
  std::printf(
      "Others in your home or office may play here now: ./play --join %s\n"
      "What they and this machine tell each other can be read on the way. Never open it to the internet.\n",
      host.Address().c_str());
}

}  // namespace

// host [--http PORT] [--logic PORT] [--fight PORT] [--open ADDRESS] [--state FILE] [--files DIR] [--tables DIR]
//      [--rules JSON] [--newcomers] [--run PROGRAM ARGUMENTS...]
// Prints its ports once it listens. Ends with the program that it runs, which finds the passport's address in PASSPORT.
// With --open other machines reach it by that address of this one.
// With --stay it ends when everybody has left who plays here; where servers run with this state already, it only runs
// the program.
// With --child, for tests, it ends with its standard input, and takes more rules while it runs.
// With --newcomers new roles have no name yet and begin with their first lessons.
// With --plain the fight server does without what its clients can do without: docs/fights.md
// With --p2p players who log in at port 2280, by role and session, find each other for links without these servers.
int main(int argc, char** argv) {
  using host::Host;
  Host::Options options;
  std::string rules;
  bool child = false, stay = false, meet = false;
  char** program = nullptr;
  for (int i = 1; i < argc && !program; ++i) {
    const std::string_view option = argv[i];
    if (option == "--child") child = options.takesRules = true;
    if (option == "--newcomers") options.newcomers = true;
    if (option == "--plain") options.plain = true;
    if (option == "--stay") stay = true;
    if (option == "--p2p") meet = true;
    if (i + 1 == argc) break;
    if (option == "--http") options.httpPort = ToInt(argv[++i]);
    if (option == "--logic") options.logicPort = ToInt(argv[++i]);
    if (option == "--fight") options.fightPort = ToInt(argv[++i]);
    if (option == "--open") options.machine = argv[++i];
    if (option == "--state") options.database = argv[++i];
    if (option == "--files") options.files = argv[++i];
    if (option == "--tables") options.tables = argv[++i];
    if (option == "--rules") rules = argv[++i];
    if (option == "--run") program = argv + i + 1;
  }
  try {
    const Only only(options.database);
    if (!only.IsFirst()) {
      if (!stay || !program) throw std::runtime_error("servers run already with " + options.database);
      setenv("PASSPORT", only.Other().c_str(), 1);
      only.Keep();
      execvp(program[0], program);
      throw std::runtime_error(Format("can't run {}", std::string_view(program[0])));
    }
    asio::io_context loop;
    Host host(loop, options);
    if (!rules.empty()) host.SetRules(Json::Parse(rules).value());
    std::optional<host::Rendezvous> meeting;
    if (meet)
      meeting.emplace(loop, host::Rendezvous::Endpoint(host.Here(0).address(), P2PConsts::SRV_PORT),
                      [&host](const LoginMessage& login) {
                        const host::Player* const player = host.state.BySession(login.password);
                        return player && std::to_string(player->id) == login.userName;
                      });
    only.Say("http://" + host.Address());
    std::printf("%d %d\n", host.httpPort, host.logicPort);
    if (options.machine != Host::Options().machine) Open(host);
    std::fflush(stdout);
    asio::posix::stream_descriptor input(loop);
    char byte;
    if (child) {
      input.assign(dup(0));
      input.async_read_some(asio::buffer(&byte, 1), [&](const asio::error_code&, size_t) { loop.stop(); });
    }
    asio::signal_set ended(loop, SIGCHLD);
    const std::function<void()> end = [&] {
      if (!stay || (host.links.empty() && !only.IsKept() && !host.ExpectsGuests())) return loop.stop();
      host.After(1, end);
    };
    pid_t runs = 0;
    int result = 0;
    if (program) {
      ended.async_wait([&](const asio::error_code&, int) { end(); });
      setenv("PASSPORT", ("http://" + host.Address()).c_str(), 1);
      if (posix_spawnp(&runs, program[0], nullptr, nullptr, program, environ) != 0)
        throw std::runtime_error(Format("can't run {}", std::string_view(program[0])));
    }
    // A request that fails goes with its connection, and nobody else notices.
    while (!loop.stopped()) {
      try {
        loop.run();
      } catch (const std::exception& fault) {
        LogError("a request failed: {}", std::string_view(fault.what()));
      }
    }
    if (runs) {
      waitpid(runs, &result, 0);
      return WIFEXITED(result) ? WEXITSTATUS(result) : 1;
    }
  } catch (const std::exception& fault) {
    std::fprintf(stderr, "host: %s\n", fault.what());
    return 1;
  }
  return 0;
}
