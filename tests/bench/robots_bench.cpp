// What robots cost in a frame: seven of them fight in the harbour for two minutes, and the player watches. Prints what
// their brains take, ways and turns included, and the whole frame without drawing, in
// milliseconds of the processor. "robots_bench drawn" draws as well; with GALLIUM_NOOP=1 it leaves out what a graphics
// card would do.
#include <cstdio>
#include <ctime>

#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "engine/nav/nav.h"
#include "engine/scene/engine.h"
#include "modes/RobotBehaviorManager.h"
#include "tests/fight/FightFixture.h"

namespace {

class Fight : public FightTest {
 public:
  explicit Fight(bool drawn) { drawing = drawn; }
  void TestBody() override {
    constexpr int Frames = 3600;
    SetUp();
    for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
    Enter();
    Cost brains, frames;
    for (int frame = 0; frame < Frames; ++frame) {
      frames.Measure([&] {
        brains.Measure([] {
          for (const auto& [id, robot] : GameCache::RobotDic) {
            robot->OnFrame();
            robot->SetEnabled(false);  // not once more in the frame
          }
        });
        Engine::Step();
      });
    }
    brains.Print("brains", Frames);
    frames.Print("frame", Frames);
    TakeLog();
    TearDown();
  }

 private:
  struct Cost {
    double total = 0, worst = 0;
    template <class Call>
    void Measure(Call call) {
      const std::clock_t start = std::clock();
      call();
      const double took = 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
      total += took;
      worst = std::max(worst, took);
    }
    void Print(const char* what, int count) const {
      std::printf("%-7s mean %.3f worst %.3f\n", what, total / count, worst);
    }
  };
};

}  // namespace

int main(int argc, char**) {
  Files::SetShipped(SHIPPED_FOLDER);
  Fight(argc > 1).TestBody();
}
