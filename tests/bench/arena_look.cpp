// How a map looks: "arena_look 203 FOLDER [fine] [fought=SECONDS] [at=X,Y,Z,DEGREES] NAME:VIEW ..."
//
// A view is "X,Y,Z,X,Y,Z", from a place to another one; "start", what the player sees first; or "up", the map from
// above. "fine" draws materials and shadows, "fought" lets robots fight first, and "at" puts the player there.
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "core/LiveForEver.h"
#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/base/text.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CameraFlowFighting.h"
#include "tests/fight/FightFixture.h"

namespace {

// Text that is no number gives 0, since strtof reports no failure: "1,x,2.5" gives 1, 0 and 2.5.
// Each part is copied to a string because strtof needs a closing zero, which a view into a longer
// text lacks.
std::vector<float> Numbers(std::string_view text) {
  std::vector<float> numbers;
  for (const std::string_view part : Split(text, ","))
    numbers.push_back(std::strtof(std::string(part).c_str(), nullptr));
  return numbers;
}

struct Wish {
  int map = 201;
  std::string folder;
  bool fine = false;
  double fought = 0;  // seconds
  std::vector<float> at;
  std::vector<std::string> views;
};

class Look : public FightTest {
 public:
  explicit Look(const Wish& wish) : wish(wish) {
    // These must be set before SetUp, which TestBody calls later.
    map = wish.map;
    drawing = true;
  }
  void TestBody() override {
    // main calls TestBody directly, with no test runner around it, so SetUp and TearDown are
    // called by hand here.
    SetUp();
    FineDrawing::Set(wish.fine);
    GameCache::RoomInfo->mapId = map;
    for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
    Enter();
    Screen::Keep(true);
    RunSeconds(wish.fought);
    StopRobots();
    // With fewer or more than four numbers the player stays where he is.
    if (wish.at.size() == 4) {
      Player().mCharactrerController->Teleport({wish.at[0], wish.at[1], wish.at[2]});
      Player().Object().SetRotation(Euler(0, wish.at[3], 0));
      RunSeconds(2);
    }
    RunFrames(3);
    // All views come from one running fight, and each moves it on by a frame or by 20, so later
    // pictures show a slightly later moment.
    for (const std::string& view : wish.views) Take(view);
    TakeLog();
    TearDown();
  }

 private:
  void Take(const std::string& view) {
    // "side:0,9,0,5,0,5" is written to side.png. Without a colon, find gives npos and npos + 1
    // wraps to 0, so name and view are both the whole word: "up" alone makes up.png.
    const size_t colon = view.find(':');
    const std::string name = view.substr(0, colon), what = view.substr(colon + 1);
    const Ref<CameraFlowFighting> flow = LiveForEver::CameraFlow;
    const Ref<SceneObject> screen = GameCache::Canvas->Object();
    const bool bare = what != "start";
    flow->SetEnabled(!bare);
    screen->SetActive(!bare);
    Camera& eye = *flow->Get<Camera>();
    eye.fieldOfView = 60;
    eye.farClip = 500;
    if (what == "up") {
      flow->Object().SetPosition({0, 66, -0.01f});
      // The view goes straight down, along the usual up direction, so Forward has to say which way
      // is up in the picture.
      flow->Object().SetRotation(LookRotation(-Up, Forward));
    } else if (bare) {
      std::vector<float> n = Numbers(what);
      // Missing numbers become 0 and surplus ones are dropped: "0,10,-20" looks from there to the
      // origin.
      n.resize(6);
      const Vec3 from(n[0], n[1], n[2]), to(n[3], n[4], n[5]);
      flow->Object().SetPosition(from);
      flow->Object().SetRotation(LookRotation(to - from));
    }
    // A camera placed by hand needs one frame; the camera flow, just enabled again, gets 20 to
    // find its own place.
    RunFrames(bare ? 1 : 20);
    const std::vector<uint8_t> bytes = Screen::Picture()->EncodePng();
    std::ofstream(wish.folder + "/" + name + ".png", std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    screen->SetActive(true);
  }
  const Wish wish;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc < 4) return 1;
  Files::SetShipped(SHIPPED_FOLDER);
  Wish wish{.map = std::atoi(argv[1]), .folder = argv[2]};
  std::filesystem::create_directories(wish.folder);
  // Options and views may be mixed in any order. A word that is no option counts as a view, and
  // views are taken in the order given.
  for (const std::string_view word : std::span(argv + 3, argv + argc))
    if (word == "fine")
      wish.fine = true;
    else if (word.starts_with("fought="))
      wish.fought = Numbers(word.substr(7))[0];
    else if (word.starts_with("at="))
      wish.at = Numbers(word.substr(3));
    else
      wish.views.emplace_back(word);
  Look(wish).TestBody();
}
