#include <cstdio>
#include <iostream>

#include "engine/base/text.h"
#include "host/Host.h"

// host [--http PORT] [--logic PORT] [--state FILE] [--files DIR] [--rules JSON]
// Prints its ports once it listens. Ends with its standard input, when it was started with --child.
int main(int argc, char** argv) {
  Host::Options options;
  std::string rules;
  bool child = false;
  for (int i = 1; i < argc; ++i) {
    const std::string_view option = argv[i];
    if (option == "--child") child = true;
    if (i + 1 == argc) break;
    if (option == "--http") options.httpPort = ToInt(argv[++i]);
    if (option == "--logic") options.logicPort = ToInt(argv[++i]);
    if (option == "--state") options.database = argv[++i];
    if (option == "--files") options.files = argv[++i];
    if (option == "--rules") rules = argv[++i];
  }
  try {
    asio::io_context loop;
    Host host(loop, options);
    if (!rules.empty()) host.rules.Add(Json::Parse(rules).value());
    std::printf("%d %d\n", host.httpPort, host.logicPort);
    std::fflush(stdout);
    asio::posix::stream_descriptor input(loop);
    char byte;
    if (child) {
      input.assign(dup(0));
      input.async_read_some(asio::buffer(&byte, 1), [&](const asio::error_code&, size_t) { loop.stop(); });
    }
    loop.run();
  } catch (const std::exception& fault) {
    std::fprintf(stderr, "host: %s\n", fault.what());
    return 1;
  }
  return 0;
}
