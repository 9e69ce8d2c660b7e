// release FOLDER [KEY]: lists a folder's files for updates, each with its SHA-256, and signs the list. KEY is a file
// with the 64 hexadecimal digits of the private key; without one the list only tells what came with an application.
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/assets/files.h"
#include "engine/base/text.h"
#include "engine/store/cipher.h"

int main(int argc, char** argv) {
  if (argc < 2 || argc > 3) {
    std::fprintf(stderr, "usage: release FOLDER [KEY]\n");
    return 2;
  }
  const std::string folder = std::string(argv[1]) + "/";
  std::string list;
  int64_t newest = 0;  // Unix seconds
  for (const std::string& name : Files::List(folder, true)) {
    if (name == "Version.txt" || name == "VersionDate.txt") continue;
    const auto changed = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(folder + name));
    newest = std::max(newest, std::chrono::floor<std::chrono::seconds>(changed.time_since_epoch()).count());
    list += Format("{}:{}|", name, Sha256Hex(Files::Read(folder + name).value()));
  }
  list += Format(":{}", newest);
  std::string signature;
  if (argc == 3) {
    const auto key = FromHex(Trim(Files::ReadText(argv[2]).value_or("")));
    const auto made = key ? Sign({reinterpret_cast<const uint8_t*>(list.data()), list.size()}, *key) : std::nullopt;
    if (!made) {
      std::fprintf(stderr, "release: no private key\n");
      return 1;
    }
    signature = Hex(*made);
  }
  std::ofstream lists(folder + "Version.txt"), stamp(folder + "VersionDate.txt");
  lists << list << ':' << signature;
  stamp << newest;
  lists.close();
  stamp.close();
  if (lists && stamp) return 0;
  std::fprintf(stderr, "release: can't write to %s\n", argv[1]);
  return 1;
}
