// What robots cost, and how they fight.
//
// "robots_bench": seven of them fight in the harbour for two minutes, and the player watches. Prints what their brains
// take, ways and turns included, and the whole frame without drawing, in milliseconds of the processor. "robots_bench
// drawn" draws as well; with GALLIUM_NOOP=1 it leaves out what a graphics card would do.
//
// "robots_bench fights 20": so many whole fights, three against three, on all maps and with all weapons in turn.
// Prints how each ended, how often the side with more ground won, how long robots stood still, by kind of weapon, and
// what they did with each weapon.
//
// "robots_bench weapons": what each main weapon is worth in a player's hands: harm a second against somebody who stands
// still, by his distance, the shortest time to a kill, and points of paint. "robots_bench weapons royale": those of
// battle royale, where a fighter has half as many hit points more.
//
// "robots_bench monsters": thirty monsters hunt the player in a level for a minute. Prints what they take, and the
// whole frame without drawing.
//
// "robots_bench island": sixteen fight on the island until one team is left. Prints how many there are each half
// minute, and the whole frame without drawing.
//
// "robots_bench built": how long a fight takes to load on players' maps of ten blocks, of a thousand, and at all
// limits.
//
// "robots_bench memory": ten short fights in one client, drawn, and the memory that it holds in each and after it.
#include <malloc.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <random>
#include <set>

#include "core/MapAction.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/behaviour/tasks.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/monsters/MonstersManager.h"
#include "modes/usermaps/UGCMapInfoUI.h"
#include "tests/fight/WeaponFixture.h"
#include "ui/Loading.h"

namespace {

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
    std::printf("%-8s mean %.3f worst %.3f\n", what, total / count, worst);
  }
};

class Costs : public FightTest {
 public:
  explicit Costs(bool drawn) {
    drawing = drawn;
    map = 201;
  }
  void TestBody() override {
    constexpr int Frames = 3600;
    SetUp();
    for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
    Enter();
    Screen::Keep(false);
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
};

class Monsters : public FightTest {
 public:
  void TestBody() override {
    constexpr int Count = 30, Frames = 1800;
    constexpr const char* Kinds[] = {
        "FlyingPig",    "Monster_ChariotAndersen", "Monster_SniperJasmine", "Monster_AerocraftAlex", "monster_robot",
        "Monster_Squid"};
    SetUp();
    RoomInfo& room = *GameCache::RoomInfo;
    room.SetMFightStyle(FightStyle::闯关);
    room.RoomUserList.resize(1);
    room.mapId = map = 401;
    Enter();
    for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets()) monster->Object().Destroy();
    for (int i = 0; i < Count; ++i)
      ScenesManager::GetNewGameObject(
          Format("Model/Monsters/{}.rs", Kinds[static_cast<size_t>(i) % std::size(Kinds)]), [i](Ref<SceneObject> made) {
            made->SetPosition({-25 + 8 * static_cast<float>(i % 6), 0.1f, -20 + 9 * static_cast<float>(i / 6)});
          });
    Player().mCharactrerController->Teleport({-20, 0.1f, 0});
    RunSeconds(1);
    Cost monsters, frames;
    for (int frame = 0; frame < Frames; ++frame) {
      Player().PlayerInfo->Hp->ReliveHp();
      frames.Measure([&] {
        monsters.Measure([] {
          for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets()) {
            monster->OnFrame();
            monster->SetEnabled(false);  // not once more in the frame
          }
        });
        Engine::Step();
        for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets()) monster->SetEnabled(true);
      });
    }
    std::printf("%zu monsters\n", MonstersManager::Targets().size());
    monsters.Print("monsters", Frames);
    frames.Print("frame", Frames);
    TakeLog();
    TearDown();
  }
};

class Island : public FightTest {
 public:
  void TestBody() override {
    constexpr int FramesASecond = 30;
    SetUp();
    MakeIsland();
    MapAction::EnterMap(GameCache::Map.Find(map), "");
    while (!ScenesManager::IsGameRun()) Engine::Step();
    Player().PlayerInfo->SetBaseInOrOut(true);  // only watches, and is left alone
    Cost frames;
    int count = 0, longest = 0;
    for (bool over = false; !over; ++count) {
      const double worst = frames.worst;
      frames.Measure([] { Engine::Step(); });
      if (frames.worst > worst) longest = count;
      std::set<int> teams;
      for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList)
        if (seat->HpDieState == DieState::未死亡) teams.insert(seat->teamNumber);
      over = teams.size() < 2;
      if (!over && count % (30 * FramesASecond) != 0) continue;
      int outside = 0;
      for (const RoomInfo::Seat& seat : GameCache::RoomInfo->FightRoomUserList)
        outside += seat->pcm && seat->HpDieState != DieState::死亡 && seat->pcm->isDuQuan();
      std::printf("%4d s  %2d left in %zu teams, %d in the poison\n", count / FramesASecond,
                  GameCache::RoomInfo->AlivePlayerCount(), teams.size(), outside);
      std::fflush(stdout);
    }
    frames.Print("frame", count);
    std::printf("the longest one after %d s\n", longest / FramesASecond);
    TakeLog();
    TearDown();
  }
};

class Built : public FightTest {
 public:
  void TestBody() override {
    SetUp();
    GameCache::GameUserInfo->roleInfo->WeaponId = 10001;
    Load(Rows(10));  // everything else is read from the disk now
    const double few = Load(Rows(10)), many = Load(Rows(1000)), most = Load(Largest());
    std::printf("ten blocks %.0f ms, a thousand %.0f ms, as many, large and far apart as there may be %.0f ms\n", few,
                many, most);
    TakeLog();
    TearDown();
  }

 private:
  static UserMap Rows(int blocks) {
    constexpr int Block = 14, InARow = 45;
    UserMap built{.name = "Bench"};
    for (int i = 0; i < blocks; ++i)
      built.things.push_back(
          {.dataID = i + 1, .ugcItem = Block, .ugcPosition = {i % InARow * 2 - 44, 0, i / InARow * 2 - 22}});
    return built;
  }

  static UserMap Largest() {
    constexpr int Items[] = {3, 14, 24, 40, 58, 74, 76, 77, 80, 88};
    UserMap built{.name = "Bench"};
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> place(-UserMap::Farthest, UserMap::Farthest), angle(0, 360);
    for (int i = 0; i + 1 < static_cast<int>(UserMap::MostRecords); ++i)
      built.things.push_back({.dataID = i + 1,
                              .ugcItem = Items[static_cast<size_t>(i) % std::size(Items)],
                              .ugcPosition = {place(random), place(random) / 4, place(random)},
                              .ugcEuler = {0, angle(random), 0},
                              .ugcScale = Vec3(UserMap::Largest)});
    return built;
  }

  static double Load(const UserMap& built) {
    MapTest::Begin(built);
    Cost load;
    do load.Measure([] { Engine::Step(); });
    while (!ScenesManager::IsGameRun());
    return load.total;
  }
};

class Fights : public FightTest {
 public:
  explicit Fights(int count) : count(count) {}
  void TestBody() override {
    SetUp();
    std::printf("%5s %13s %13s %9s %9s\n", "map", "ground m2", "score", "kills", "specials");
    int fair = 0;
    for (int i = 0; i < count; ++i) {
      map = Arenas()[static_cast<size_t>(i) % Arenas().size()];
      fair += RunOne(i);
    }
    std::printf("more ground won %d of %d\n", fair, count);
    for (const auto& [weapon, rest] : rests)
      std::printf("kind %d stood still for %4.1f s at most, and for more than 3 s in %4.1f %% of its time\n", weapon,
                  rest.longest, 100.0 * rest.longOnes / rest.frames);
    for (const auto& [weapon, done] : deeds)
      std::printf("%d %s: %d fights, each with %4.1f kills, %4.1f deaths, %4.0f points\n", weapon,
                  GameCache::Items[weapon].Name.c_str(), done.fights, 1.0 * done.kills / done.fights,
                  1.0 * done.deaths / done.fights, static_cast<double>(done.points) / done.fights);
    TakeLog();
    TearDown();
  }

 private:
  struct Side {
    int ground = 0, score = 0, kills = 0, specials = 0;
  };

  struct Rest {
    double longest = 0;  // seconds
    int longOnes = 0, frames = 0;
  };
  struct Stand {
    Vec3 place{0};
    double since = 0;
  };

  void Watch(const PlayerControllerManager& robot) {
    constexpr float Apart = 0.5f;
    constexpr double Long = 3;
    const PlayerInfo& info = *robot.PlayerInfo;
    Stand& stand = stands[info.UserId];
    const bool away = info.Hp->IsDie() || info.Hp->IsReliving() || info.IsMain();
    if (away || glm::distance(robot.Position(), stand.place) > Apart) stand = {robot.Position(), Time::Now()};
    if (away) return;
    Rest& rest = rests[info.PWeapon->Subtype2];
    const double seconds = Time::Now() - stand.since;
    rest.longest = std::max(rest.longest, seconds);
    rest.longOnes += seconds > Long;
    ++rest.frames;
  }

  bool RunOne(int number) {
    std::vector<int> weapons;
    for (const Item& item : GameCache::Items)
      if (static_cast<TbItemSubType1>(item.Subtype1) == TbItemSubType1::武器 && item.DTSlv == 0)
        weapons.push_back(item.ID);
    MakeRoom();
    for (int seat = 5; seat <= 7; ++seat) AddSeat(seat);
    for (const RoomInfo::Seat& seat : GameCache::RoomInfo->RoomUserList) {
      seat->UserEquips.WeaponID = weapons[static_cast<size_t>(number * 6 + seat->Loc()) % weapons.size()];
      seat->TakeWeaponSkills();
    }
    Enter();
    Player().PlayerInfo->SetBaseInOrOut(true);  // only watches, and is left alone
    Side right, left;
    std::map<int, bool> ready;
    stands.clear();
    while (ScenesManager::IsGameRun()) {
      Engine::Step();
      for (const auto& [id, fighter] : GameCache::playerDic) {
        Watch(*fighter);
        const PlayerInfo& info = *fighter->PlayerInfo;
        const bool full = info.Energy.Cur >= info.Energy.Max, was = std::exchange(ready[id], full);
        (info.Group ? left : right).specials += was && !full && !info.Hp->IsDie();
      }
    }
    for (const auto& [id, fighter] : GameCache::playerDic) {
      const PlayerInfo& info = *fighter->PlayerInfo;
      (info.Group ? left : right).kills += info.PKill;
      if (info.IsMain()) continue;
      Deeds& done = deeds[info.weaponID];
      ++done.fights;
      done.kills += info.PKill;
      done.deaths += info.PDie;
      done.points += info.PScore;
    }
    left.score = GameCache::RoomInfo->LeftScore;
    right.score = GameCache::RoomInfo->RightScore;
    const Ground ground = PaintedGround();
    left.ground = static_cast<int>(ground.left);
    right.ground = static_cast<int>(ground.right);
    std::printf("%5d %6d %6d %6d %6d %4d %4d %4d %4d\n", map, left.ground, right.ground, left.score, right.score,
                left.kills, right.kills, left.specials, right.specials);
    GameCache::LeaveFight();
    RunUntil([] { return !Loading::Instance && SceneObject::FindPath("Canvas/UIParent/ZhuChengUI(Clone)"); });
    RunSeconds(1);
    return (left.ground > right.ground) == (left.score > right.score);
  }

  const int count;
  struct Deeds {
    int fights = 0, kills = 0, deaths = 0;
    float points = 0;
  };
  std::map<int, Deeds> deeds;   // by weapon
  std::map<int, Rest> rests;    // by kind of weapon
  std::map<int, Stand> stands;  // by fighter, in the present fight
};

class Weapons : public WeaponTest {
 public:
  explicit Weapons(bool royale) : royale(royale) {
    if (royale) life = 151;
  }
  void TestBody() override {
    constexpr float Metres[] = {1.5f, 2, 3.5f, 5, 7, 9, 14, 20};
    constexpr int Tries = 3;
    SetUp();
    Begin();
    std::printf("weapon   harm a second at 2, 5, 9, 14, 20 m   kill at   paint a second, a tank\n");
    for (const Item* const weapon : Kinds(royale)) {
      Take(*weapon);
      std::printf("%d %s:", weapon->ID, weapon->Name.c_str());
      double kill = 0;
      float best = 0;
      for (const float metres : Metres) {
        const Harm harm = Shoot(metres, Tries);
        if (harm.kill > 0 && (kill == 0 || harm.kill < kill)) kill = harm.kill, best = metres;
        if (metres == std::round(metres) && metres != 7) std::printf(" %3.0f", harm.perSecond);
      }
      const Paint paint = Cover(8);
      std::printf("   %.2f s at %g m   %.1f %.0f\n", kill, static_cast<double>(best), paint.perSecond, paint.perTank);
      std::fflush(stdout);
    }
    TakeLog();
    TearDown();
  }

 private:
  const bool royale;
};

class Memory : public FightTest {
 public:
  Memory() { drawing = true; }
  void TestBody() override {
    constexpr int Count = 10, Warm = 3;
    SetUp();
    Screen::Keep(false);
    double warm = 0, now = 0;
    for (int fight = 1; fight <= Count; ++fight) {
      map = Arenas()[static_cast<size_t>(fight) % Arenas().size()];
      MakeRoom();
      for (int seat = 5; seat <= 8; ++seat) AddSeat(seat);
      Enter();
      RunSeconds(5);
      const double fighting = Held();
      GameCache::LeaveFight();
      RunUntil([] { return MapAction::gGammeScenesStat == GammeScenesStat::主城 && !Loading::Instance; });
      constexpr int Rest = 4;  // seconds, until all of the lobby was drawn
      for (int second = 0; second < Rest; ++second) {
        RunSeconds(1);
        now = Held();
      }
      if (fight == Warm) warm = now;
      std::printf("fight %2d %7.1f MB, after it %7.1f MB\n", fight, fighting, now);
      std::fflush(stdout);
    }
    std::printf("grown since fight %d: %.1f MB\n", Warm, now - warm);
    TakeLog();
    TearDown();
  }

 private:
  // Without what the driver of the graphics still has to draw, and what was freed since the last scene.
  static double Held() {
    Screen::Picture();
    malloc_trim(0);
    std::ifstream file("/proc/self/statm");
    long all = 0, resident = 0;
    file >> all >> resident;
    return static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / (1 << 20);
  }
};

}  // namespace

int main(int argc, char** argv) {
  Files::SetShipped(SHIPPED_FOLDER);
  const std::string_view what = argc > 1 ? argv[1] : "";
  if (what == "weapons")
    Weapons(argc > 2).TestBody();
  else if (what == "fights")
    Fights(argc > 2 ? std::atoi(argv[2]) : 20).TestBody();
  else if (what == "monsters")
    Monsters().TestBody();
  else if (what == "island")
    Island().TestBody();
  else if (what == "built")
    Built().TestBody();
  else if (what == "memory")
    Memory().TestBody();
  else
    Costs(what == "drawn").TestBody();
}
