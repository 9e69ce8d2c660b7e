// sound TEXT OGG: makes one sound, to listen to it while writing.
#include <cstdio>
#include <fstream>
#include <iterator>

#include "synth.h"

int main(int argc, char** argv) {
  if (argc != 3) {
    std::fprintf(stderr, "usage: sound TEXT OGG\n");
    return 2;
  }
  std::ifstream in(argv[1]);
  std::string fault;
  const std::vector<uint8_t> sound = MakeSound({std::istreambuf_iterator<char>(in), {}}, fault);
  if (sound.empty()) {
    std::fprintf(stderr, "%s: %s\n", argv[1], fault.c_str());
    return 1;
  }
  std::ofstream(argv[2], std::ios::binary)
      .write(reinterpret_cast<const char*>(sound.data()), static_cast<std::streamsize>(sound.size()));
}
