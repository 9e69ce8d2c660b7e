// How a map plays.
//
// "arena_bench 203 20 FOLDER [LEVEL]": so many fights of robots, three against three, both sides with the same weapons.
// Prints who won, where people fell and got stuck, and how much of the ground had ink; FOLDER gets "203.txt" with all
// places. Robots are as good as for players of the level.
//
// "arena_bench 203 stand X Y Z SECONDS": where somebody gets to who stands there, as on things that move.
//
// "arena_bench 203 drawn [FRAMES]": what a frame costs on it while robots fight, drawing included.
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <random>

#include "core/SettingUtil.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/behaviour/tree.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/paint/PaintColorController.h"
#include "tests/fight/FightFixture.h"
#include "ui/Loading.h"

namespace {

// Uses the fixture of the fight tests without their runner: main makes one and calls TestBody,
// which therefore sets up and tears down by itself. Each RunOne plays one fight, prints its line,
// writes its places and adds to the sums at the end of the class, from which TestBody tells the
// totals. Wherever there are two sides, index 1 is the odd one, with LeftScore, and index 0 the
// even one, with RightScore.
class Arena : public FightTest {
 public:
  Arena(int id, int count, std::string folder, int level) : count(count), level(level), folder(std::move(folder)) {
    map = id;
  }

  void TestBody() override {
    SetUp();
    std::filesystem::create_directories(folder);
    places.open(folder + "/" + std::to_string(map) + ".txt");
    std::printf("%5s %13s %5s %13s %9s %5s %5s %5s\n", "fight", "ground m2", "share", "score", "kills", "leads", "ms",
                "idle");
    for (int i = 0; i < count; ++i) RunOne(i);
    // The max keeps the division whole if no fight was played.
    std::printf("odd side won %d, even side %d, kills %d:%d, stuck %d times for more than 4 s, %.2f %% of the time\n",
                wins[1], wins[0], kills[1], kills[0], stuck, 100.0 * stuckFrames / std::max(frames, 1));
    TellWorstPlace();
    TakeLog();
    TearDown();
  }

 private:
  // Where in a circle of ten metres most fell.
  void TellWorstPlace() const {
    // Counts the falls within five metres of a place, which is a circle of ten across.
    constexpr float Across = 10;
    const auto near = [&](Vec3 place) {
      return std::ranges::count_if(fallen, [&](Vec3 other) { return glm::distance(place, other) <= Across / 2; });
    };
    if (fallen.empty()) return;
    // Tries each fall as the middle of the circle, so the worst place is one where somebody did
    // fall. The work grows with the square: 300 falls take 90,000 distances. There has to be at
    // least one, which the line before sees to.
    const Vec3 worst = *std::ranges::max_element(fallen, {}, near);
    std::printf("%zu fell, %.0f %% of them within 10 m round %.0f %.0f %.0f\n", fallen.size(),
                100.0 * static_cast<double>(near(worst)) / static_cast<double>(fallen.size()), worst.x, worst.y,
                worst.z);
  }

  void RunOne(int number) {
    // Each fight has a seed of its own that depends only on its number, so a second run begins
    // fight 3 with the same seed.
    Random::Seed(static_cast<uint32_t>(number + 1));
    std::vector<int> weapons;
    // Only weapons with a DTSlv of 0 take part. There has to be one at least, as the choice below
    // divides by their number.
    for (const Item& item : GameCache::Items)
      if (static_cast<TbItemSubType1>(item.Subtype1) == TbItemSubType1::武器 && item.DTSlv == 0)
        weapons.push_back(item.ID);
    MakeRoom();
    GameCache::RoomInfo->mapId = map;
    for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
    // Without seat 2: the others start as if the map were turned round.
    auto& seats = GameCache::RoomInfo->RoomUserList;
    seats.erase(std::ranges::find_if(seats, [](const RoomInfo::Seat& seat) { return seat->Loc() == 2; }));
    for (const RoomInfo::Seat& seat : GameCache::RoomInfo->RoomUserList) {
      // The pairs have the numbers 0, 1 and 2. Seat 1 would give -1, which the max below turns
      // into 0.
      const int pair = (seat->Loc() - 3) / 2;  // 3 and 4, 5 and 6, 7 and 8
      // Both seats of a pair get the same weapon. In fight 2, seats 5 and 6 are pair 1: (2 * 3 +
      // 1) * 5 = 35, which with 12 weapons is number 11. Steps of five reach all weapons in time,
      // unless their number can be divided by five.
      seat->UserEquips.WeaponID = weapons[static_cast<size_t>(number * 3 + std::max(pair, 0)) * 5 % weapons.size()];
      seat->TakeWeaponSkills();
    }
    // Level 0, which is what main passes without the argument, leaves the level of the fixture.
    if (level) GameCache::GameUserInfo->roleInfo->level = level;
    Enter();
    Player().PlayerInfo->SetBaseInOrOut(true);  // only watches, and is left alone
    if (!number) Describe();
    // Whether each fighter was down at the last step, so that a fall is noted once and not for as
    // long as it lasts.
    std::map<int, bool> dead;
    // For each fighter the place where he was last seen to stop, and since when. A new entry has
    // the time 0, which is how the first look at him is told from a long stand.
    std::map<int, std::pair<Vec3, double>> stands;
    // The leader is 1 for left, 0 for right and -1 for none yet, so the first lead of a fight
    // counts as a change too.
    int leads = 0, leader = -1, steps = 0, best[2] = {};
    double gained[2] = {Time::Now(), Time::Now()}, idle = 0;  // when a side got its last points; the longest wait
    const std::clock_t began = std::clock();
    double next = 0;
    while (ScenesManager::IsGameRun()) {
      Engine::Step();
      ++steps;
      const bool note = Time::Now() >= next;
      if (note) next = Time::Now() + 0.5;
      for (const auto& [id, fighter] : GameCache::playerDic) {
        const PlayerInfo& info = *fighter->PlayerInfo;
        if (info.IsMain()) continue;
        const Vec3 here = fighter->Position();
        const bool falls = info.Hp->IsDie(), fell = std::exchange(dead[id], falls);
        if (falls && !fell) Note('d', info.Group % 2, here), fallen.push_back(here);
        auto& [place, since] = stands[id];
        // The place moves along only when he is more than half a metre away, so whoever trembles
        // or turns on the spot counts as standing. The stand is noted when it ends: from second 10
        // to 15 is more than 4, and the old place is written. One that ends in a fall isn't noted.
        if (falls || info.Hp->IsReliving() || glm::distance(here, place) > 0.5f) {
          if (!falls && Time::Now() - since > 4 && since > 0) Note('s', info.Group % 2, place), ++stuck;
          place = here, since = Time::Now();
        }
        ++frames;
        // Counts only what goes beyond the four seconds: a stand of six gives two seconds of
        // frames.
        stuckFrames += Time::Now() - since > 4;
        if (note && !falls) Note('p', info.Group % 2, here);
      }
      const int left = GameCache::RoomInfo->LeftScore, right = GameCache::RoomInfo->RightScore;
      for (int side = 0; side < 2; ++side) {
        // Any change of a side's score starts its wait anew. What idle keeps is the longest wait
        // of either side, not of both together.
        if (std::exchange(best[side], side ? left : right) != (side ? left : right)) gained[side] = Time::Now();
        idle = std::max(idle, Time::Now() - gained[side]);
      }
      // A draw leaves the leader as he was: who is ahead, is caught up with and gets ahead again
      // makes no change.
      if (left != right && std::exchange(leader, left > right) != (left > right)) ++leads;
    }
    // Processor time for each step, in milliseconds, with this loop's own notes included.
    const double ms = 1000.0 * static_cast<double>(std::clock() - began) / CLOCKS_PER_SEC / steps;
    int fell[2] = {};
    for (const auto& [id, fighter] : GameCache::playerDic)
      fell[fighter->PlayerInfo->Group % 2] += fighter->PlayerInfo->PKill;
    // Has to be read before LeaveFight takes the fight away.
    const Ground ground = PaintedGround();
    const int scores[2] = {GameCache::RoomInfo->RightScore, GameCache::RoomInfo->LeftScore};
    std::printf("%5d %6.0f %6.0f %4.0f%% %6d %6d %4d %4d %5d %5.2f %5.1f\n", number, ground.left, ground.right,
                100 * (ground.left + ground.right) / ground.all, scores[1], scores[0], fell[1], fell[0], leads, ms,
                idle);
    std::fflush(stdout);
    // A long run that is broken off keeps the fights that were finished.
    places.flush();
    for (int side = 0; side < 2; ++side) {
      // A draw is a win for neither side, so the wins can add up to less than the number of
      // fights.
      wins[side] += scores[side] > scores[1 - side];
      kills[side] += fell[side];
    }
    GameCache::LeaveFight();
    // The next fight makes its room from the lobby, so the lobby has to be there and its loading
    // over.
    RunUntil([] { return !Loading::Instance && SceneObject::FindPath("Canvas/UIParent/ZhuChengUI(Clone)"); });
    RunSeconds(1);
  }

  // One line for each place: d for a fall, s for a long stand, p for where somebody is every half
  // second. "d 1 12.0 0.5 -3.4" is a fall of the odd side.
  void Note(char what, int side, Vec3 place) {
    places << what << ' ' << side << ' ' << Format("{:.1f} {:.1f} {:.1f}\n", place.x, place.y, place.z);
  }

  // Told once, before the first fight: how much ground takes ink and how finely, and then what
  // robots can reach of it.
  static void Describe() {
    const PaintColorController& ink = *PaintColorController::Instance;
    const Ref<MeshCollider> ground = ink.Object().Get<MeshCollider>();
    const Mesh& mesh = *ground->mesh;
    double area = 0, used = 0, floor = 0;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
      const auto at = [&](size_t k) { return mesh.positions[mesh.indices[i + k]]; };
      const auto uv = [&](size_t k) { return mesh.uv2[mesh.indices[i + k]]; };
      const Vec3 cross = glm::cross(at(1) - at(0), at(2) - at(0));
      const Vec2 one = uv(1) - uv(0), other = uv(2) - uv(0);
      const double part = std::abs(one.x * other.y - one.y * other.x) / 2;
      // A triangle without an area in the picture can't take ink, so it counts neither as ground
      // nor as floor.
      if (part < 1e-12) continue;
      area += glm::length(cross) / 2;
      used += part;
      // The height of the normal is the cosine of the slope; 0.7 lets through what is flatter than
      // about 45 degrees.
      if (cross.y / glm::length(cross) > 0.7f) floor += glm::length(cross) / 2;
    }
    const int width = ink.Pictures().front()->GetWidth();
    // The used part of the picture times its pixels, divided into the area, is the area of one
    // pixel, and the root of that its side. 1000 m2 on half of 1024 x 1024 are 524,288 pixels of
    // 0.04 m.
    std::printf(
        "takes ink: %.0f m2, %.0f of it floors; a pixel is %.2f m wide (%d x %d, %.0f %% used); %zu triangles\n", area,
        floor, std::sqrt(area / (used * width * width)), width, width, 100 * used, mesh.indices.size() / 3);
    const auto way = [&](const char* from, const char* to) {
      return Nav::Length(Nav::Path(SceneObject::FindActive(from)->Position(), SceneObject::FindActive(to)->Position()));
    };
    // Ground that robots reach; and what they reach on one side only
    const Vec3 home = SceneObject::FindActive("Start5")->Position();
    int reached = 0, high = 0;
    std::string odd;
    std::map<int, int> storeys;
    // Looks down from a height of 20 to -10 and takes the first thing it meets. Of floors above
    // each other only the top one counts, and steep ground gives nothing.
    const auto top = [&](float x, float z) -> std::optional<Vec3> {
      const Hit hit = Physics::Ray({x, 20, z}, -Up, 30, SettingUtil::floorRayLayer | SettingUtil::taiziRayLayer);
      return hit && hit.normal.y > 0.7f ? std::optional(hit.point) : std::nullopt;
    };
    // Goes through the middles of 100 by 60 squares of one metre, so that each point stands for 1
    // m2.
    for (float x = -49.5f; x < 50; ++x)
      for (float z = -29.5f; z < 30; ++z) {
        // The counterpart lies half a turn round the middle of the map, at -x and -z. On a map
        // that is the same for both sides, no place can be reached whose counterpart can't.
        const auto here = top(x, z), there = top(-x, -z);
        if (!here) continue;
        const bool one = Nav::Reachable(home, *here), other = there && Nav::Reachable(home, *there);
        reached += one;
        high += !one;
        if (one) ++storeys[static_cast<int>(std::lround(here->y))];
        // Stops adding once the list is 200 characters long, which keeps the line readable on a
        // lopsided map.
        if (one && !other && odd.size() < 200) odd += Format(" ({:.0f} {:.1f} {:.0f})", x, here->y, z);
      }
    std::printf("robots reach %d m2 and not %d; on one side only:%s\n", reached, high, odd.c_str());
    for (const auto& [height, metres] : storeys) std::printf("%d m2 at %d m, ", metres, height);
    std::printf("way from start to start %.0f m\n", way("Start5", "Start6"));
  }

  const int count, level;
  const std::string folder;
  std::ofstream places;
  std::vector<Vec3> fallen;
  // Sums over all fights. frames and stuckFrames count each robot at each step: 1000 steps with
  // six robots are 6000.
  int wins[2] = {}, kills[2] = {}, stuck = 0, stuckFrames = 0, frames = 0;
};

// Where somebody gets to who stands still.
class Stand : public FightTest {
 public:
  // The map belongs to the fixture, so it is set in the body and not in the list.
  Stand(int id, Vec3 place, int seconds) : place(place), seconds(seconds) { map = id; }
  void TestBody() override {
    SetUp();
    GameCache::RoomInfo->mapId = map;
    Enter();
    // With the robots stopped and nobody steering, it is the map that moves or kills him.
    StopRobots();
    Player().mCharactrerController->Teleport(place);
    for (int second = 0; second < seconds; ++second) {
      RunSeconds(1);
      const Vec3 at = Player().Position();
      std::printf("%2d s  %.1f %.1f %.1f%s\n", second + 1, at.x, at.y, at.z,
                  Player().PlayerInfo->Hp->IsDie() ? " dead" : "");
    }
    TakeLog();
    TearDown();
  }
  const Vec3 place;
  const int seconds;
};

// Runs the same fight with drawing on, which is set in the constructor so that it holds before
// SetUp begins.
class Drawn : public FightTest {
 public:
  Drawn(int id, int frames) : frames(frames) {
    map = id;
    drawing = true;
  }
  void TestBody() override {
    SetUp();
    GameCache::RoomInfo->mapId = map;
    for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
    Enter();
    Screen::Keep(false);
    double total = 0, worst = 0;
    for (int frame = 0; frame < frames; ++frame) {
      // Measures processor time and not the time that passes: waiting for the screen isn't in it,
      // but work on other threads is.
      const std::clock_t start = std::clock();
      Engine::Step();
      const double took = 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
      total += took;
      worst = std::max(worst, took);
    }
    std::printf("map %d: a frame takes %.3f ms, the worst %.3f\n", map, total / frames, worst);
    TakeLog();
    TearDown();
  }

 private:
  const int frames;
};

}  // namespace

// The second argument is one of two words or a number of fights. "stand" needs all four values
// behind it; the others have defaults, which are 600 frames, the current folder and level 0. The
// shipped files are set before anything is made that could load them.
int main(int argc, char** argv) {
  if (argc < 3) return 1;
  Files::SetShipped(SHIPPED_FOLDER);
  const int map = std::atoi(argv[1]);
  const std::string_view what = argv[2];
  if (what == "stand")
    Stand(map, {std::atof(argv[3]), std::atof(argv[4]), std::atof(argv[5])}, std::atoi(argv[6])).TestBody();
  else if (what == "drawn")
    Drawn(map, argc > 3 ? std::atoi(argv[3]) : 600).TestBody();
  else
    Arena(map, std::atoi(argv[2]), argc > 3 ? argv[3] : ".", argc > 4 ? std::atoi(argv[4]) : 0).TestBody();
}
