/*
 * Turns key reports into the state of one frame and answers questions about the machine. Press,
 * Repeat, Release and Type merely queue a report; the handler in the input phase clears the last
 * frame's changes and strokes and then applies the queue in order. Between two such passes the
 * answers of WentDown, Held, WentUp and Strokes therefore stay the same. The Device functions ask
 * the system directly, apart from the stored id and the network state, which is kept for a while.
 */
#include "engine/device/device.h"

#include <SDL.h>
#include <malloc.h>
#include <openssl/rand.h>
#include <unistd.h>

#include <fstream>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/device/window.h"
#include "engine/render/gpu.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/store/cipher.h"
#include "engine/store/store.h"

namespace {

constexpr std::string_view idKey = "DeviceId";

struct Report {
  enum Kind : uint8_t { Pressed, Repeated, Released, Typed } kind;
  int key = 0;
  std::string text;
};
std::vector<Report> reports;
std::set<int> held, wentDown, wentUp;
std::vector<Stroke> strokes;
std::string composed;
bool writes = false;

void Handle(const Report& report) {
  const auto stroke = [&] {
    // Taken after `held` has changed, so the stroke of Shift itself already has its shift set.
    strokes.push_back({report.key, report.text, held.contains(Keys::Shift), held.contains(Keys::Control)});
  };
  switch (report.kind) {
    case Report::Pressed:
      held.insert(report.key);
      // A key pressed and released between two passes is in both wentDown and wentUp but no longer
      // in `held`, so a quick tap isn't missed.
      wentDown.insert(report.key);
      return stroke();
    case Report::Released:
      held.erase(report.key);
      wentUp.insert(report.key);
      return;
    default:
      return stroke();
  }
}

const InPhase keys(
    Phase::Input,
    [] {
      wentDown.clear();
      wentUp.clear();
      strokes.clear();
      // The exchange empties the queue, so that each report counts in one frame only.
      for (const Report& report : std::exchange(reports, {})) Handle(report);
    },
    -5);

}  // namespace

void Keys::Press(int key) { reports.push_back({Report::Pressed, key, {}}); }
void Keys::Repeat(int key) { reports.push_back({Report::Repeated, key, {}}); }
void Keys::Release(int key) { reports.push_back({Report::Released, key, {}}); }
void Keys::Type(std::string_view text) { reports.push_back({Report::Typed, 0, std::string(text)}); }
bool Keys::WentDown(int key) { return wentDown.contains(key); }
bool Keys::Held(int key) { return held.contains(key); }
bool Keys::WentUp(int key) { return wentUp.contains(key); }

void Keys::StartText() {
  writes = true;
  if (Window::Handle()) SDL_StartTextInput();
}
void Keys::StopText() {
  writes = false;
  // Otherwise a half composed word would still be there when the next text starts.
  composed.clear();
  if (Window::Handle()) SDL_StopTextInput();
}
bool Keys::Writing() { return writes; }
const std::vector<Stroke>& Keys::Strokes() { return strokes; }
const std::string& Keys::Composed() { return composed; }
void Keys::Compose(std::string_view text) { composed = text; }

void Keys::WriteAt(const Rectangle& place) {
  static SDL_Rect known;
  const Vec2 size = place.Size();
  // SDL counts y from the top, so the upper edge comes from max.y: on a height of 720, a place
  // from y 100 to 140 starts at 580 and is 40 high. The least size of 1 also makes the first call
  // differ from the zeroed `known`.
  const SDL_Rect now{Truncate(place.min.x), Screen::Height() - Truncate(place.max.y), std::max(1, Truncate(size.x)),
                     std::max(1, Truncate(size.y))};
  if (!Window::Handle() || SDL_RectEquals(&now, &known)) return;
  known = now;
  SDL_SetTextInputRect(&known);
}

// The desktop build counts as the phone.
std::string Device::Platform() { return "Android device"; }

void Device::MakeId() {
  std::array<uint8_t, 16> number;
  // Without random bytes nothing is stored, and UniqueId goes on deriving its answer.
  if (RAND_bytes(number.data(), number.size()) != 1) return;
  Store::Set(idKey, Hex(number));
  Store::Save();
}

std::string Device::UniqueId() {
  // A stored id comes first. The derived one isn't stored but worked out at each call, so the
  // order of the files, the text in front and the cut to 32 characters must stay as they are, or
  // guests without a stored id become strangers.
  if (Store::Has(idKey)) return Store::GetText(idKey);
  std::string machine;
  for (const char* file : {"/etc/machine-id", "/var/lib/dbus/machine-id"}) {
    std::ifstream(file) >> machine;
    if (!machine.empty()) break;
  }
  if (machine.empty()) machine = Name();
  // Not the machine's own id: that one is nobody's business.
  const std::string salted = "device " + machine;
  return Sha256Hex({reinterpret_cast<const uint8_t*>(salted.data()), salted.size()}).substr(0, 32);
}

std::string Device::Name() {
  char name[256] = "";
  // The last byte stays zero, so a name that is cut off still ends.
  gethostname(name, sizeof(name) - 1);
  return name;
}

std::string Device::GraphicsName() { return Gpu::Name(); }

int64_t Device::MemoryInUse() {
  int64_t all = 0, held = 0;  // pages
  // The second number is what lies in memory; if the file can't be read, the answer is 0.
  std::ifstream("/proc/self/statm") >> all >> held;
  return held * sysconf(_SC_PAGESIZE);
}

Device::HeapSizes Device::Heap() {
  const struct mallinfo2 heap = mallinfo2();
  // Blocks that were mapped singly are not part of the arenas, so they are added to both sums.
  return {static_cast<int64_t>(heap.uordblks + heap.hblkhd), static_cast<int64_t>(heap.arena + heap.hblkhd)};
}

// Any interface but the own loop that is up.
static Network FindNetwork() {
  std::error_code none;
  for (const auto& entry : std::filesystem::directory_iterator("/sys/class/net", none)) {
    if (entry.path().filename() == "lo") continue;
    std::string state;
    std::ifstream(entry.path() / "operstate") >> state;
    // Drivers may report "unknown" although they work, so anything but "down" counts.
    if (state != "down") return Network::Local;
  }
  return Network::None;
}

// Looking costs more than a frame has to spare, so once a second is enough.
Network Device::Reachability() {
  static Network known = Network::None;
  static double lookedAt = -1;
  if (lookedAt < 0 || Time::Real() - lookedAt > 1) {
    known = FindNetwork();
    lookedAt = Time::Real();
  }
  return known;
}

void Device::SetKeepAwake(bool awake) {
  if (!Window::Handle()) return;
  if (awake)
    SDL_DisableScreenSaver();
  else
    SDL_EnableScreenSaver();
}

void Device::SetVerticalSync(int intervals) {
  if (Gpu::Ready()) SDL_GL_SetSwapInterval(intervals);
}

std::string Device::CopiedText() {
  char* const copied = SDL_GetClipboardText();
  std::string text = copied ? copied : "";
  SDL_free(copied);
  // Without a line break find_first_of gives npos, and substr keeps the whole text.
  return text.substr(0, text.find_first_of("\r\n"));
}

void Device::CopyText(std::string_view text) {
  // The copy adds the closing zero that a string_view need not have.
  if (Window::Handle()) SDL_SetClipboardText(std::string(text).c_str());
}
