#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <iostream>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "host/Host.h"

// host [--http PORT] [--logic PORT] [--fight PORT] [--state FILE] [--files DIR] [--tables DIR] [--rules JSON]
//      [--newcomers] [--run PROGRAM ARGUMENTS...]
// Prints its ports once it listens. Ends with the program that it runs, which finds the passport's address in PASSPORT.
// With --stay it ends when everybody has left who plays here; where such servers run already, it only runs the program.
// With --child, for tests, it ends with its standard input, and takes more rules while it runs.
// With --newcomers new roles have no name yet and begin with their first lessons.
int main(int argc, char** argv) {
  using host::Host;
  Host::Options options;
  std::string rules;
  bool child = false, stay = false;
  char** program = nullptr;
  for (int i = 1; i < argc && !program; ++i) {
    const std::string_view option = argv[i];
    if (option == "--child") child = options.takesRules = true;
    if (option == "--newcomers") options.newcomers = true;
    if (option == "--stay") stay = true;
    if (i + 1 == argc) break;
    if (option == "--http") options.httpPort = ToInt(argv[++i]);
    if (option == "--logic") options.logicPort = ToInt(argv[++i]);
    if (option == "--fight") options.fightPort = ToInt(argv[++i]);
    if (option == "--state") options.database = argv[++i];
    if (option == "--files") options.files = argv[++i];
    if (option == "--tables") options.tables = argv[++i];
    if (option == "--rules") rules = argv[++i];
    if (option == "--run") program = argv + i + 1;
  }
  try {
    asio::io_context loop;
    Host host(loop, options);
    if (!rules.empty()) host.SetRules(Json::Parse(rules).value());
    std::printf("%d %d\n", host.httpPort, host.logicPort);
    std::fflush(stdout);
    asio::posix::stream_descriptor input(loop);
    char byte;
    if (child) {
      input.assign(dup(0));
      input.async_read_some(asio::buffer(&byte, 1), [&](const asio::error_code&, size_t) { loop.stop(); });
    }
    asio::signal_set ended(loop, SIGCHLD);
    const std::function<void()> end = [&] {
      if (!stay || host.links.empty()) return loop.stop();
      host.After(1, end);
    };
    pid_t runs = 0;
    int result = 0;
    if (program) {
      ended.async_wait([&](const asio::error_code&, int) { end(); });
      setenv("PASSPORT", Format("http://127.0.0.1:{}", host.httpPort).c_str(), 1);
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
    const auto* const network = dynamic_cast<const asio::system_error*>(&fault);
    if (stay && program && network && network->code() == asio::error::address_in_use) execvp(program[0], program);
    std::fprintf(stderr, "host: %s\n", fault.what());
    return 1;
  }
  return 0;
}
