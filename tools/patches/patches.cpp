// patches SCRIPTS KEY BUNDLE: enciphers and signs a folder of .lua files and packs them for the resource host, where
// the bundle belongs to LuaScripts/LuaScripts.rs. KEY is a file with the 64 hexadecimal digits of the private key.
// "LuaDispose.lua" is the script that withdraws the others.
#include <zip.h>

#include <cstdio>
#include <deque>

#include "engine/assets/files.h"
#include "engine/base/text.h"
#include "engine/store/cipher.h"
#include "startup/MD5Tools.h"

int main(int argc, char** argv) {
  if (argc != 4) {
    std::fprintf(stderr, "usage: patches SCRIPTS KEY BUNDLE\n");
    return 2;
  }
  const std::string folder = argv[1], target = argv[3];
  const auto key = FromHex(Trim(Files::ReadText(argv[2]).value_or("")));
  std::deque<std::string> texts;  // until the archive is closed
  std::vector<MD5Tools::Script> scripts;
  for (const std::string& name : Files::List(folder))
    if (name.ends_with(".lua"))
      scripts.push_back({name, MD5Tools::MD5Encrypt(Files::ReadText(folder + "/" + name).value_or(""))});
  const auto signature = key ? Sign(MD5Tools::SignedBytes(scripts), *key) : std::nullopt;
  if (!signature || scripts.empty()) {
    std::fprintf(stderr, "patches: %s\n", scripts.empty() ? "no scripts" : "no private key");
    return 1;
  }
  scripts.push_back({std::string(MD5Tools::SignatureName), Hex(*signature)});
  zip_t* const archive = zip_open(target.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  for (const auto& [name, text] : scripts) {
    const std::string& kept = texts.emplace_back(text);
    if (archive) zip_file_add(archive, name.c_str(), zip_source_buffer(archive, kept.data(), kept.size(), 0), 0);
  }
  if (archive && zip_close(archive) == 0) return 0;
  std::fprintf(stderr, "patches: can't write %s\n", target.c_str());
  return 1;
}
