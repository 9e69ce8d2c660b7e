/*
 * Reads zip archives whole into memory and turns their entries into shared assets, through parsers
 * registered by type name. Prepare opens an archive, indexes its names and reads the entries once
 * as a test; Announce then adds the bundle to the list that LoadAny searches for names it doesn't
 * hold itself. A request, or the reading ahead of the built-in bundle, runs Prepare and MakeAhead
 * on another thread and leaves announcing to whoever asks for the result. That list has no lock,
 * so announcing and loading belong on one thread.
 */
#include "engine/assets/bundle.h"

#include <zip.h>

#include <atomic>
#include <future>
#include <thread>

#include "engine/assets/files.h"
#include "engine/base/log.h"
#include "engine/scene/engine.h"

// `zip` reads straight out of `bytes`, so the bytes must stay where they are, unchanged, as long
// as the handle is open.
struct Bundle::Archive {
  Bytes bytes;  // the whole file: reads never wait for the disk again
  zip_t* zip = nullptr;

  // The body runs before the members are destroyed, so the handle is closed while its memory still
  // exists. The source goes with it, as a successful open hands it over.
  ~Archive() {
    if (zip) zip_discard(zip);
  }
};

namespace {

// Made at the first call, so that static objects in other files can register whatever the order in
// which they are initialised. The keys are views: their text must live as long as the program.
std::map<std::string_view, ParseAsset>& Parsers() {
  static std::map<std::string_view, ParseAsset> parsers;
  return parsers;
}

// Ending and type.
std::vector<std::pair<std::string_view, std::string_view>>& KindsMadeAhead() {
  static std::vector<std::pair<std::string_view, std::string_view>> kinds;
  return kinds;
}

// The index stands in for the name, so that "Card", "card" and "card.png" share one key, such as
// "Texture 3", if they lead to entry 3.
std::string KeyOf(std::string_view type, int index) { return Format("{} {}", type, index); }

// Open bundles, in the order of opening.
std::vector<std::weak_ptr<Bundle>> openBundles;

// Takes off the last ending, and only behind the last slash: "ui/card.png" gives "ui/card", while
// "v1.2/card" stays as it is.
std::string_view WithoutEnding(std::string_view name) {
  const size_t point = name.rfind('.'), slash = name.rfind('/');
  return point == std::string_view::npos || (slash != std::string_view::npos && point < slash) ? name
                                                                                               : name.substr(0, point);
}

// Entries that claim to be larger than this are refused before any memory is taken for them.
constexpr uint64_t sizeLimit = 256 << 20;

}  // namespace

void AddAssetParser(std::string_view type, ParseAsset parse) { Parsers()[type] = parse; }
MadeAhead::MadeAhead(std::string_view ending, std::string_view type) { KindsMadeAhead().emplace_back(ending, type); }

// Both are defined here because the unique_ptr needs the whole of Archive to delete it, and the
// header only declares it.
Bundle::Bundle() = default;
Bundle::~Bundle() = default;

// Opens an archive from its bytes; works on any thread.
static std::unique_ptr<Bundle::Archive> OpenArchive(const std::string& file, std::vector<std::string>& names);

std::shared_ptr<Bundle> Bundle::Open(const std::string& file) { return Announce(Prepare(file)); }

// The list holds weak pointers, so being announced keeps no bundle open. Closed ones are swept out
// here, at the next announcement.
std::shared_ptr<Bundle> Bundle::Announce(std::shared_ptr<Bundle> bundle) {
  if (!bundle) return nullptr;
  std::erase_if(openBundles, [](const std::weak_ptr<Bundle>& open) { return open.expired(); });
  openBundles.push_back(bundle);
  return bundle;
}

static std::unique_ptr<Bundle::Archive> OpenArchive(const std::string& file, std::vector<std::string>& names) {
  auto bytes = Files::Read(file);
  if (!bytes) {
    LogWarning("no bundle {}", file);
    return nullptr;
  }
  auto archive = std::make_unique<Bundle::Archive>();
  archive->bytes = std::move(*bytes);
  zip_error_t fault;
  zip_error_init(&fault);
  // The 0 leaves the buffer in our hands: libzip must not free it, as the vector does.
  zip_source_t* source = zip_source_buffer_create(archive->bytes.data(), archive->bytes.size(), 0, &fault);
  if (source) {
    archive->zip = zip_open_from_source(source, ZIP_RDONLY | ZIP_CHECKCONS, &fault);
    // After a failed open the source is still ours to free.
    if (!archive->zip) zip_source_free(source);
  }
  if (!archive->zip) {
    LogWarning("bundle {} is broken: {}", file, std::string_view(zip_error_strerror(&fault)));
    zip_error_fini(&fault);
    return nullptr;
  }
  for (zip_int64_t i = 0, count = zip_get_num_entries(archive->zip, 0); i < count; ++i) {
    const char* name = zip_get_name(archive->zip, static_cast<zip_uint64_t>(i), 0);
    // An entry without a readable name still takes its place, because the position in `names` is
    // also the entry's index in the archive.
    names.emplace_back(name ? name : "");
  }
  if (!names.empty()) return archive;
  LogWarning("bundle {} is empty", file);
  return nullptr;
}

const std::string& Bundle::MainName() const {
  static const std::string none;
  return names.empty() ? none : names[0];
}

int Bundle::Find(std::string_view name) const {
  if (name.empty()) return names.empty() ? -1 : 0;
  const auto found = places.find(Lower(name));
  return found == places.end() ? -1 : found->second;
}

std::optional<Bytes> Bundle::Read(int index) {
  zip_stat_t about;
  const auto entry = static_cast<zip_uint64_t>(index);
  if (zip_stat_index(archive->zip, entry, 0, &about) != 0 || about.size > sizeLimit) return std::nullopt;
  zip_file_t* open = zip_fopen_index(archive->zip, entry, 0);
  if (!open) return std::nullopt;
  Bytes bytes(about.size);
  const zip_int64_t read = zip_fread(open, bytes.data(), bytes.size());
  // The sum is checked where the entry ends, which only a read past it finds.
  uint8_t beyond;
  const bool ended = zip_fread(open, &beyond, 1) == 0;
  // The close stands first in the chain, so that the entry is closed even when one of the other
  // tests fails.
  const bool whole = zip_fclose(open) == 0 && ended && read == static_cast<zip_int64_t>(bytes.size());
  if (!whole) return std::nullopt;
  return bytes;
}

std::optional<Bytes> Bundle::Raw(std::string_view name) {
  const int index = Find(name);
  return index >= 0 ? Read(index) : std::nullopt;
}

std::string Bundle::Text(std::string_view name) {
  const auto bytes = Raw(name);
  return bytes ? std::string(bytes->begin(), bytes->end()) : std::string();
}

// Looks in this order: the bundle itself, other open bundles, an asset still held by somebody, one
// made ahead, and last the parser.
std::shared_ptr<void> Bundle::LoadAny(std::string_view type, std::string_view name) {
  const int index = Find(name);
  if (index < 0) {
    // Has is asked first, so the other bundle finds the name itself and searches no further; a
    // missing name can't travel back and forth. An empty name is not passed on, since another
    // bundle would answer with its own main asset.
    const std::vector<std::weak_ptr<Bundle>> others = openBundles;
    for (const auto& other : others)
      if (const auto bundle = other.lock(); bundle && bundle.get() != this && !name.empty() && bundle->Has(name))
        return bundle->LoadAny(type, name);
    LogWarning("{} has no {} \"{}\"", file, type, name);
    return nullptr;
  }
  const std::string key = KeyOf(type, index);
  // The parser may load more assets and so add to this map. The reference holds through that, as a
  // std::map doesn't move its entries.
  std::weak_ptr<void>& known = loaded[key];
  if (auto asset = known.lock()) return asset;
  // Taking it out gives up the bundle's own hold: from here the asset lives as long as its users,
  // or as `kept`.
  if (const auto made = ahead.extract(key)) return Remember(known, made.mapped());
  // If A loads B and B loads A again, A's key is still in the list. Without this test the two
  // would call each other until the stack ends.
  if (std::ranges::count(beingMade, key)) {
    LogWarning("{}: \"{}\" needs itself", file, name);
    return nullptr;
  }
  const auto parser = Parsers().find(type);
  const std::optional<Bytes> bytes = Read(index);
  if (parser == Parsers().end() || !bytes) {
    LogWarning("{}: can't read {} \"{}\"", file, type, name);
    return nullptr;
  }
  beingMade.push_back(key);
  std::shared_ptr<void> asset = parser->second(*bytes, names[static_cast<size_t>(index)], *this);
  beingMade.pop_back();
  if (!asset) LogWarning("{}: \"{}\" is no {}", file, name, type);
  // A failed parse leaves an empty weak pointer, so the next request tries again.
  return Remember(known, asset);
}

std::shared_ptr<void> Bundle::Remember(std::weak_ptr<void>& known, const std::shared_ptr<void>& asset) {
  known = asset;
  if (kept) kept->push_back(asset);
  return asset;
}

void Bundle::KeepAssets() {
  if (!kept) kept.emplace();
}

// Runs before the bundle is announced, while no other thread knows it. What can't be read or
// parsed is left out, and LoadAny tries it again when asked. Each type listed needs a registered
// parser, because at() throws without one.
void Bundle::MakeAhead() {
  for (int index = 0; const std::string& name : names) {
    for (const auto& [ending, type] : KindsMadeAhead())
      if (const auto bytes = name.ends_with(ending) ? Read(index) : std::nullopt)
        if (auto asset = Parsers().at(type)(*bytes, name, *this)) ahead[KeyOf(type, index)] = std::move(asset);
    ++index;
  }
}

// Reading beside the main thread

struct BundleRequest::State {
  // Set last by the reading thread. `bundle` may be looked at from outside only once this is true.
  std::atomic<bool> done = false;
  std::shared_ptr<Bundle> bundle;
  bool announced = false;
};

static std::atomic<int> underWay;
int BundleRequest::UnderWay() { return underWay; }
// What they read with ends with the process.
static const InPhase stop(Phase::Stop, [] {
  while (underWay) std::this_thread::sleep_for(std::chrono::milliseconds(1));
});

BundleRequest BundleRequest::Start(const std::string& file, const std::string& otherwise) {
  BundleRequest request;
  request.state = std::make_shared<State>();
  // Counted before the thread exists, so that the wait at the end can't miss one that is just
  // starting.
  ++underWay;
  // The thread holds its own share of the state, so the request may be dropped while the reading
  // goes on. If it was, the reset below frees the bundle here, still before the count falls.
  std::thread([state = request.state, file, otherwise]() mutable {
    state->bundle = Bundle::Prepare(file);
    if (!state->bundle && !otherwise.empty()) state->bundle = Bundle::Prepare(otherwise);
    if (state->bundle) state->bundle->MakeAhead();
    state->done = true;
    state.reset();  // before it counts as over
    --underWay;
  }).detach();
  return request;
}

std::shared_ptr<Bundle> Bundle::Prepare(const std::string& file) {
  std::shared_ptr<Bundle> bundle(new Bundle);
  bundle->file = file;
  bundle->archive = OpenArchive(file, bundle->names);
  for (int place = 0; const std::string& name : bundle->names) {
    const std::string lower = Lower(name);
    // emplace keeps the first entry under a name: with "a.png" before "a.json", plain "a" means
    // the picture.
    bundle->places.emplace(lower, place);
    bundle->places.emplace(WithoutEnding(lower), place);
    // One damaged asset is enough to take another copy of the bundle.
    if (!bundle->Read(place++)) {
      LogWarning("bundle {} is damaged in \"{}\"", file, name);
      return nullptr;
    }
  }
  return bundle->archive ? bundle : nullptr;
}

// A request that was never started counts as done, so waiting for it ends; its result is null.
bool BundleRequest::Done() const { return !state || state->done; }
float BundleRequest::Progress() const { return Done() ? 1.0f : 0.0f; }

std::shared_ptr<Bundle> BundleRequest::Result() const {
  if (!state || !state->done || !state->bundle) return nullptr;
  // The bundle joins the open ones at the first call and on the caller's thread; later calls just
  // return it.
  if (!std::exchange(state->announced, true)) Bundle::Announce(state->bundle);
  return state->bundle;
}

// Built in

std::string BuiltIn::File() { return Files::Shipped() + "/BuiltIn/builtin"; }

static std::future<std::shared_ptr<Bundle>> readAhead;

void BuiltIn::ReadAhead() {
  readAhead = std::async(std::launch::async, [] {
    const std::shared_ptr<Bundle> bundle = Bundle::Prepare(File());
    if (bundle) bundle->MakeAhead();
    return bundle;
  });
}

// The first call waits for the reading ahead if that is still going on, or reads here if nobody
// started it. The outcome stays for good, also a null one, and the future is asked just once, as
// get() requires.
Bundle* BuiltIn::Open() {
  // Never freed: at the end of the program the cards are gone before it.
  static const auto& bundle =
      *new auto(Bundle::Announce(readAhead.valid() ? readAhead.get() : Bundle::Prepare(File())));
  if (bundle) bundle->KeepAssets();
  return bundle.get();
}

std::string BuiltIn::Text(std::string_view path) { return Open() ? Open()->Text(path) : std::string(); }
bool BuiltIn::Has(std::string_view path) { return Open() && Open()->Has(path); }
