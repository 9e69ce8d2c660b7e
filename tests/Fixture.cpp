/*
 * Runs the engine offscreen for tests and steps it by hand. SetUp starts it and collects warnings
 * and errors in `logged`; TearDown fails the test for each line that TakeLog hasn't fetched. The
 * Run methods advance frames through Step, which first waits for bundles being read, and Press
 * uses them to let a touch take effect.
 */
#include "tests/Fixture.h"

#include <ctime>
#include <fstream>

#include "data/DataTables.h"
#include "data/GameCache.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "ui/AssetBundleLoaderMgr.h"

void KeepPicture(const std::string& file) {
  const std::vector<uint8_t> bytes = Screen::Picture()->EncodePng();
  std::ofstream picture(testing::TempDir() + file, std::ios::binary);
  EXPECT_TRUE(picture.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size())));
}

void ClientTest::SetUp() {
  Random::Seed(1);  // fights go the same way each time
  SetLogListener([this](LogLevel level, std::string_view text) {
    if (level != LogLevel::Info) logged.emplace_back(text);
  });
  Engine::Start({.drawing = drawing, .offscreen = true, .title = ""});
  Screen::Keep(true);  // taking a picture draws it
}

void ClientTest::TearDown() {
  Engine::Stop();
  // The listener holds `this`, so it must go before the fixture does. It goes after Engine::Stop
  // so that complaints during the shutdown still count.
  SetLogListener({});
  for (const std::string& line : logged) ADD_FAILURE() << "unexpected log line: " << line;
}

// Reading takes no time of the game, however busy the machine is.
static void Step() {
  while (BundleRequest::UnderWay()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  Engine::Step();
}

void ClientTest::RunFrames(int count) {
  for (int i = 0; i < count; ++i) Step();
}

// Rounds up to whole frames: 0.05 seconds are 1.5 frames, so 2 are run.
void ClientTest::RunSeconds(double seconds) { RunFrames(static_cast<int>(std::ceil(seconds * 30))); }

bool ClientTest::RunUntil(const std::function<bool()>& condition, double limit) {
  // Where others take the processors, it has run for less time than has passed.
  constexpr double Share = 0.5, Patience = 5;
  const auto begin = std::chrono::steady_clock::now();
  const std::clock_t ran = std::clock();
  const auto isOver = [&] {
    const double passed = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    const double own = static_cast<double>(std::clock() - ran) / CLOCKS_PER_SEC;
    // With a limit of 60 it gives up after 60 seconds if the process has had 30 seconds of
    // processor time by then. Otherwise it goes on until it has had them, or until 300 seconds
    // have passed.
    return passed >= limit && (own >= limit * Share || passed >= limit * Patience);
  };
  while (!isOver()) {
    if (condition()) return true;
    Step();
    std::this_thread::yield();
  }
  // The last step may have met the condition after the loop's own check.
  return condition();
}

void ClientTest::MakeInterface() {
  const Ref<SceneObject> canvas = Interface::MakeRoot();
  GameCache::Canvas = canvas->Get<Canvas>();
  GameCache::UIParent = canvas->Find("UIParent");
  GameCache::UICamera = SceneObject::FindPath("UICamera")->Get<Camera>();
  SceneObject::Make("Root")->Add<AssetBundleLoaderMgr>();
}

bool ClientTest::Press(std::string_view path) { return Press(SceneObject::FindPath(path)); }

bool ClientTest::Press(Ref<SceneObject> node) {
  // A missing or inactive node isn't touched, and the caller learns of it by false.
  if (!node || !node->Active()) return false;
  const Vec2 place = Pointers::PixelOf(*node);
  Pointers::Down(0, place);
  // A frame has to run between down and up, so that the engine sees two separate states of the
  // finger.
  RunFrames();
  Pointers::Up(0);
  RunFrames();
  return true;
}

void ClientTest::LoadTables() {
  const auto bundle = Bundle::Open(Files::Shipped() + "/Data/Data.rs");
  ASSERT_TRUE(bundle);
  // A result that counts as true fails the test. A table that the bundle lacks is answered with
  // nullopt. ASSERT leaves only this method; the calling test runs on.
  ASSERT_FALSE(DataTables::Load(
      [&](std::string_view name) { return bundle->Has(name) ? std::optional(bundle->Text(name)) : std::nullopt; }));
}

std::string ClientTest::TextOf(std::string_view path) {
  const Ref<SceneObject> node = SceneObject::FindPath(path);
  const Ref<Text> text = node ? node->GetBelow<Text>() : nullptr;
  // A missing node, a node without text and an empty text all give the same empty string.
  return text ? text->text : std::string();
}

std::vector<std::string> ClientTest::TakeLog() {
  // Of windows, and of trees whose files are the game's own.
  constexpr std::string_view Unbound[] = {" has no member \"", "nothing is bound to \"", " takes no "};
  // Lines that begin with "test: " are exempt from the check for bindings.
  for (const std::string& line : logged)
    if (!line.starts_with("test: "))
      for (const std::string_view words : Unbound) EXPECT_THAT(line, Not(testing::HasSubstr(words)));
  // Leaves `logged` empty, so TearDown complains only about what is logged after this.
  return std::exchange(logged, {});
}
