// What a picture costs where the processor draws it, at the effects' level that a machine starts with.
//
// "pictures_bench PLACE [FIGHTERS] [picture=FILE.png]": 100 frames in one place, each drawn as soon as the one before
// is done. Prints milliseconds a frame: of the wall clock, of the main thread and of the whole process. Places:
// "island", where all gather before a battle royale, "map", where they choose where to land, "landed", the half minute
// after it, "fight", eight in the harbour, and the lobby's square from four sides: "arena", "stairs", "shops", "quay".
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <fstream>

#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/flow/ScenesManager.h"
#include "lobby/city/MainScene.h"
#include "modes/royale/ui/DTSMapUI.h"
#include "tests/fight/FightFixture.h"

namespace {

struct Sight {  // on the square
  std::string_view name;
  Vec3 place, turn;
};
constexpr Sight Sights[] = {{"arena", {0, 4, 66}, {12, 180, 0}},
                            {"stairs", {2, 3, 45}, {8, 180, 0}},
                            {"shops", {6, 3, 46}, {8, 110, 0}},
                            {"quay", {0, 5, 32}, {10, 0, 0}}};

double Milliseconds(clockid_t clock) {
  timespec now{};
  clock_gettime(clock, &now);
  return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

class Pictures : public FightTest {
 public:
  Pictures(std::string_view place, int fighters, std::string file)
      : place(place), fighters(fighters), file(std::move(file)) {
    drawing = true;
  }
  void TestBody() override {
    SetUp();
    Go();
    Screen::Keep(false);
    RunFrames(30);
    constexpr int Frames = 100;
    constexpr clockid_t Clocks[] = {CLOCK_MONOTONIC, CLOCK_THREAD_CPUTIME_ID, CLOCK_PROCESS_CPUTIME_ID};
    double times[3];
    for (int i = 0; i < 3; ++i) times[i] = -Milliseconds(Clocks[i]);
    RunFrames(Frames);
    for (int i = 0; i < 3; ++i) times[i] = (times[i] + Milliseconds(Clocks[i])) / Frames;
    std::printf("%s: %.1f ms a frame, main thread %.1f, all threads %.1f\n", std::string(place).c_str(), times[0],
                times[1], times[2]);
    if (!file.empty()) {
      const std::vector<uint8_t> bytes = Screen::Picture()->EncodePng();
      std::ofstream(file, std::ios::binary)
          .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    }
    TakeLog();
    TearDown();
  }

 private:
  void Go() {
    if (const auto sight = std::ranges::find(Sights, place, &Sight::name); sight != std::end(Sights)) {
      GameCache::GameUserInfo->roleInfo->name = "小墨";  // or he is asked for it
      MapAction::EnterZhucheng();
      while (!MainScene::Instance) Engine::Step();
      RunSeconds(2);
      LiveForEver::CameraFlow->SetEnabled(false);
      return Camera::Main()->Object().Place(sight->place, Euler(sight->turn));
    }
    if (place == "fight") {
      map = 201;
      for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
      return Enter();
    }
    MakeIsland(fighters, 1);
    if (place == "island") {
      GameCache::RoomInfo->state = RoomStatus::匹配成功进入房间;
      MapAction::EnterDaTaoSha();
      while (!ScenesManager::IsGameRun()) Engine::Step();
      Player().mCharactrerController->Teleport({0, 0, -11});
      Player().Object().SetRotation(Quat(1, 0, 0, 0));
      return RunSeconds(2);
    }
    Load();
    while (place == "map" ? !DTSMapUI::Instance : !ScenesManager::IsGameRun()) Engine::Step();
    RunSeconds(1);
  }

  const std::string_view place;
  const int fighters;
  const std::string file;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc < 2) return 1;
  Files::SetShipped(SHIPPED_FOLDER);
  int fighters = 32;
  std::string file;
  for (const std::string_view word : std::span(argv + 2, argv + argc))
    if (word.starts_with("picture="))
      file = word.substr(8);
    else
      fighters = std::atoi(std::string(word).c_str());
  Pictures(argv[1], fighters, file).TestBody();
}
