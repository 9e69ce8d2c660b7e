// pack CONTENT... SHIPPED: packs the sources of the game's content into the bundles that the client reads.
//
// bundles.txt in the first folder says, a line each, what stands where:
//   Resource  folders            each folder in Resource/ is a bundle of that name
//   UI/Icons  files    .rs       each file in UI/Icons/ is a bundle of its own, with that ending
// A folder of window bundles may name shared bundles that all others depend on:
//   Resource  folders  -  atlas_t
// Sounds are written as text (see tools/sound) and packed as OGG.
// Only what is newer than its bundle is packed again.
#include <zip.h>

#include <algorithm>
#include <cstdio>
#include <deque>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "../sound/synth.h"

namespace fs = std::filesystem;

namespace {

int faults = 0;

void Fault(const std::string& text) {
  std::fprintf(stderr, "pack: %s\n", text.c_str());
  ++faults;
}

struct Entry {
  std::string name;
  fs::path file;
};

std::vector<fs::path> Sorted(const fs::path& folder) {
  std::vector<fs::path> found;
  for (const auto& entry : fs::directory_iterator(folder))
    if (entry.path().filename().string()[0] != '.') found.push_back(entry.path());
  std::sort(found.begin(), found.end());
  return found;
}

std::string Lower(std::string text) {
  std::transform(text.begin(), text.end(), text.begin(),
                 [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
  return text;
}

// All files below a folder. The one that is named like the bundle comes first: it is the main asset.
std::vector<Entry> Collect(const fs::path& folder, const std::string& bundle) {
  std::vector<Entry> entries;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && entry.path().filename() != "uses.txt")
      entries.push_back({entry.path().lexically_relative(folder).string(), entry.path()});
  std::sort(entries.begin(), entries.end(), [&](const Entry& a, const Entry& b) {
    const bool aMain = Lower(fs::path(a.name).stem().string()) == Lower(bundle);
    const bool bMain = Lower(fs::path(b.name).stem().string()) == Lower(bundle);
    return aMain != bMain ? aMain : a.name < b.name;
  });
  return entries;
}

bool IsFresh(const fs::path& target, const fs::path& source, const std::vector<Entry>& entries) {
  std::error_code none;
  const auto made = fs::last_write_time(target, none);
  if (none || fs::last_write_time("/proc/self/exe", none) > made || fs::last_write_time(source) > made) return false;
  // A file that went away changes its folder's time.
  for (const Entry& entry : entries)
    if (fs::last_write_time(entry.file) > made || fs::last_write_time(entry.file.parent_path()) > made) return false;
  return true;
}

std::string ReadText(const fs::path& file) {
  std::ifstream in(file);
  std::stringstream text;
  text << in.rdbuf();
  return text.str();
}

// The same sources give the same bytes, whenever and wherever they are packed.
void Pack(const fs::path& target, const std::vector<Entry>& entries, const std::string& extraName = {},
          const std::string& extraText = {}) {
  fs::create_directories(target.parent_path());
  const int faultsBefore = faults;
  const fs::path fresh = target.string() + ".new";
  fs::remove(fresh);
  int code = 0;
  zip_t* zip = zip_open(fresh.c_str(), ZIP_CREATE | ZIP_EXCL, &code);
  if (!zip) return Fault("can't write " + target.string());
  const auto add = [&](const std::string& name, zip_source_t* source) {
    const zip_int64_t index = zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8);
    if (index < 0) return Fault("can't pack " + name);
    const auto entry = static_cast<zip_uint64_t>(index);
    zip_file_set_dostime(zip, entry, 0, 0x2821, 0);  // 2000-01-01 in every time zone
    const std::string ending = fs::path(name).extension().string();
    const bool packed = ending == ".png" || ending == ".jpg" || ending == ".ogg";
    zip_set_file_compression(zip, entry, packed ? ZIP_CM_STORE : ZIP_CM_DEFLATE, packed ? 0 : 6);
  };
  std::deque<std::vector<uint8_t>> sounds;  // until the archive is closed
  for (const Entry& entry : entries) {
    if (entry.file.extension() != ".sound") {
      add(entry.name, zip_source_file(zip, entry.file.c_str(), 0, -1));
      continue;
    }
    std::string fault;
    const std::vector<uint8_t>& sound = sounds.emplace_back(MakeSound(ReadText(entry.file), fault));
    if (sound.empty()) Fault(entry.file.string() + ": " + fault);
    add(fs::path(entry.name).replace_extension(".ogg").string(), zip_source_buffer(zip, sound.data(), sound.size(), 0));
  }
  if (!extraName.empty()) add(extraName, zip_source_buffer(zip, extraText.data(), extraText.size(), 0));
  // A faulty source is told at every build until it is mended.
  if (faults != faultsBefore) return zip_discard(zip);
  if (zip_close(zip) != 0) return Fault("can't finish " + target.string() + ": " + zip_strerror(zip));
  fs::rename(fresh, target);
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) {
    std::fprintf(stderr, "usage: pack CONTENT... SHIPPED\n");
    return 2;
  }
  const std::vector<fs::path> contents(argv + 1, argv + argc - 1);
  const fs::path shipped = argv[argc - 1];
  std::set<fs::path> made;
  std::istringstream rules(ReadText(contents[0] / "bundles.txt"));
  for (std::string line; std::getline(rules, line);) {
    std::istringstream words(line);
    std::string folder, kind, ending, shared;
    if (!(words >> folder) || folder[0] == '#') continue;
    words >> kind >> ending >> shared;
    if (ending == "-") ending.clear();
    std::vector<fs::path> sources;
    for (const fs::path& content : contents)
      if (fs::exists(content / folder)) std::ranges::copy(Sorted(content / folder), std::back_inserter(sources));
    if (sources.empty()) continue;
    std::string manifest;
    for (const fs::path& path : sources) {
      const bool isFolder = fs::is_directory(path);
      if (isFolder != (kind == "folders")) continue;
      const std::string name = isFolder ? path.filename().string() : path.stem().string();
      const std::vector<Entry> entries =
          isFolder ? Collect(path, name) : std::vector<Entry>{{path.filename().string(), path}};
      const fs::path target = shipped / folder / (name + ending);
      if (!made.insert(target).second) Fault("two sources for " + target.string());
      if (entries.empty()) Fault("nothing in " + path.string());
      if (!IsFresh(target, path, entries)) Pack(target, entries);
      if (shared.empty()) continue;
      manifest += name + "|";
      if (name != shared) manifest += shared;
      std::istringstream uses(ReadText(path / "uses.txt"));
      for (std::string used; uses >> used;) manifest += "," + used;
      manifest += "\n";
    }
    // Which other bundles of the folder each bundle needs; the manifest is named like the folder.
    if (!shared.empty()) {
      const fs::path target = shipped / folder / fs::path(folder).filename();
      made.insert(target);
      Pack(target, {}, "manifest.txt", manifest);
    }
  }
  // Bundles whose sources are gone.
  if (fs::exists(shipped))
    for (const auto& entry : fs::recursive_directory_iterator(shipped))
      if (entry.is_regular_file() && !made.contains(entry.path())) fs::remove(entry.path());
  return faults ? 1 : 0;
}
