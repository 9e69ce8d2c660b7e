// How kinds of fights are played.
//
// "modes_bench fights 1102 40": so many fights of robots of that kind, three against three with equal weapons, on its
// maps in turn. With "player" at the end the player's own program fights on the left side, else he only watches; with
// "newcomer" he is one, and the others are beginners.
// Prints how long each took, how it ended and by what, and who won how often.
//
// "modes_bench level 401 12": the player's program plays a level alone. Prints how long it took and what it cost.
//
// "modes_bench floor 401 3": the heights of its floor in decimetres, a place each so many metres, for whoever lays a
// level out. Nobody walks to the dots.
//
// "modes_bench look 1102 FOLDER SECONDS": pictures of such a fight or, by its map, of a level; one each so many
// seconds.
#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "core/SettingUtil.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/behaviour/tasks.h"
#include "engine/nav/nav.h"
#include "engine/physics/physics.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "fight/flow/Fight.h"
#include "fight/flow/IMode.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/monsters/MonstersManager.h"
#include "modes/LevelController.h"
#include "modes/robots/AutoPlay.h"
#include "modes/robots/PlayerAI.h"
#include "tests/fight/FightFixture.h"
#include "ui/Loading.h"

namespace {

constexpr double Longest = 1200;  // seconds of a fight that never ends

// main calls Play directly, so Play itself runs the fixture's SetUp and TearDown around all the
// fights. PlayOne adds to the totals below, and Play divides them by the number of fights at the
// end. They are not cleared, so one object serves one call of Play.
class Fights : public FightTest {
 public:
  Fights(int style, std::string_view how)
      : style(static_cast<FightStyle>(style)), plays(how == "player"), beginners(how == "newcomer") {}

  void TestBody() override { Play(1); }

  void Play(int count) {
    SetUp();
    // A row without a MapSID is left out. PlayOne takes the rest in turn by a remainder, so at
    // least one row must fit the kind.
    for (const GameMap& row : GameCache::Map)
      if (row.Type == static_cast<int>(style) && row.MapSID) maps.push_back(row.ID);
    if (beginners) GameCache::GameUserInfo->roleInfo->level = 1;
    std::printf("%s\n%5s %4s %7s %13s %-9s %5s %9s\n", FightRules::Of(style).name, "fight", "map", "seconds", "score",
                "ended by", "leads", "kills");
    for (int i = 0; i < count; ++i) PlayOne(i);
    const int over = wins[0] + wins[1] + draws;
    std::printf(
        "%s%s: %d fights, %d won by the %s, %d by the %s, %d draws; %d ended before their time, %.0f s on average\n",
        FightRules::Of(style).name, plays ? " with the player's program" : "", over, wins[1],
        brawl() ? "player" : "left side", wins[0], brawl() ? "others" : "right side", draws, early,
        seconds / std::max(1, over));
    if (plays)
      std::printf("  the player: %.1f kills, %.1f deaths, %.0f points a fight\n", own[0] / over, own[1] / over,
                  own[2] / over);
    std::printf("  kills and deaths a fight by weapon:");
    for (const auto& [kind, sum] : byWeapon)
      std::printf(" %s %.1f:%.1f", std::string(EnumName(static_cast<TbItemSubType2>(kind))).c_str(), sum[1] / sum[0],
                  sum[2] / sum[0]);
    std::printf("\n");
    TakeLog();
    TearDown();
  }

 private:
  bool brawl() const { return FightRules::Of(style).brawl; }

  // The player and his opponent in each place have the same weapon.
  void Arm(int number) {
    std::vector<int> weapons;
    for (const Item& item : GameCache::Items)
      if (static_cast<TbItemSubType1>(item.Subtype1) == TbItemSubType1::武器 && item.DTSlv == 0)
        weapons.push_back(item.ID);
    auto& seats = GameCache::RoomInfo->RoomUserList;
    // The player only watches here, so whoever sits opposite him in seat 2 goes as well. Of eight
    // seats, 3, 5 and 7 are left to fight 4, 6 and 8.
    if (!plays && !brawl()) std::erase_if(seats, [](const RoomInfo::Seat& seat) { return seat->Loc() == 2; });
    for (const RoomInfo::Seat& seat : seats) {
      // Seats 1 and 2 give place 0, 3 and 4 give place 1, 5 and 6 give place 2, so opponents come
      // to the same index below.
      const int place = (seat->Loc() - 1) / 2;
      // Places 0, 1 and 2 take entries 0, 5 and 10 in the first fight and 15, 20 and 25 in the
      // second, wrapped at the end of the list.
      seat->UserEquips.WeaponID = weapons[static_cast<size_t>(number * 3 + place) * 5 % weapons.size()];
      if (plays && place == 0) seat->UserEquips.WeaponID = 10001 + number % 4;  // what newcomers have, too
      seat->TakeWeaponSkills();
    }
  }

  void PlayOne(int number) {
    // The seed depends on the number alone: the third fight starts from seed 3 whether three or
    // forty were asked for.
    Random::Seed(static_cast<uint32_t>(number + 1));
    map = maps[static_cast<size_t>(number) % maps.size()];
    MakeRoom();
    RoomInfo& room = *GameCache::RoomInfo;
    room.SetMFightStyle(style);
    room.mapId = map;
    // The condition is the whole of plays || brawl(). Six seats are three against three with the
    // player; where he only watches a team fight there are eight, and Arm takes one away.
    for (int seat = 5; seat <= (plays || brawl() ? 6 : 8); ++seat) AddSeat(seat);
    Arm(number);
    Enter();
    if (plays)
      AutoPlay::Play();
    else
      Player().PlayerInfo->SetBaseInOrOut(true);  // is left alone
    int leads = 0, leader = 0;
    const double began = Time::Now();
    while (ScenesManager::IsGameRun() && Time::Now() - began < Longest) {
      RunFrames(1);
      const int now = Compare();
      // The exchange runs only when somebody leads, so a tie keeps the last leader. Left, tie,
      // right counts one change; left, tie, left counts none, and neither does the first lead,
      // since leader is still 0.
      if (now && std::exchange(leader, now) == -now) ++leads;
    }
    const double took = Time::Now() - began;
    // Rules, clock and scores are read here, before LeaveFight. With a clock that counts down,
    // more than one second left means that the fight ended early.
    const bool before = room.Rules().countsUp || Fight::Now()->downTime() > 1;
    const int winner = Compare();
    int kills[2] = {}, best[2] = {};
    for (const auto& [id, fighter] : GameCache::playerDic) {
      const PlayerInfo& info = *fighter->PlayerInfo;
      kills[info.Group % 2] += info.PKill;
      // IsMain serves as the index: best[1] is the player's own count, best[0] the highest among
      // the others. In a brawl they take the place of the sides' scores.
      best[info.IsMain()] = std::max(best[info.IsMain()], info.PKill);
      if (info.IsMain()) own[0] += info.PKill, own[1] += info.PDie, own[2] += info.PScore;
      if (info.IsMain() || !info.PWeapon) continue;
      std::array<double, 3>& sum = byWeapon[info.PWeapon->Subtype2];
      ++sum[0], sum[1] += info.PKill, sum[2] += info.PDie;
    }
    const int scores[2] = {brawl() ? best[0] : room.RightScore, brawl() ? best[1] : room.LeftScore};
    std::printf("%5d %4d %7.0f %6d:%-6d %-9s %5d %4d:%-4d\n", number + 1, map, took, scores[1], scores[0],
                before ? "a victory" : "time", leads, kills[1], kills[0]);
    std::fflush(stdout);
    winner ? void(++wins[winner > 0]) : void(++draws);
    early += before;
    seconds += took;
    GameCache::LeaveFight();
    // The next fight starts from the lobby, so wait until its window is there and the loading
    // screen is gone.
    RunUntil([] { return !Loading::Instance && SceneObject::FindPath("Canvas/UIParent/ZhuChengUI(Clone)"); });
    RunSeconds(1);
  }

  // 1: the left side leads, or the player in a brawl; -1: the others; 0: nobody
  int Compare() const {
    const RoomInfo& room = *GameCache::RoomInfo;
    int left = room.LeftScore, right = room.RightScore;
    if (brawl()) {
      // By kills, then by who fell less often
      const auto figures = [](const PlayerInfo& info) { return info.PKill * 1000 - info.PDie; };
      // 3 kills and 2 falls make 2998, 3 kills and 5 falls 2995, 4 kills and 9 falls 3991. A kill
      // outweighs falls as long as they stay below a thousand.
      left = figures(*Player().PlayerInfo);
      right = std::numeric_limits<int>::min();
      int second = right;
      for (const auto& [id, fighter] : GameCache::playerDic)
        if (id != Own) {
          const int now = figures(*fighter->PlayerInfo);
          // The lesser of the old best and the new figure may be the second best, so this must
          // come before right changes. With 4, 7, 7 second goes to 4, then to 7, the same as
          // right.
          second = std::max(second, std::min(right, now));
          right = std::max(right, now);
        }
      if (right > left && right == second) return 0;
    }
    return (left > right) - (left < right);
  }

  const FightStyle style;
  const bool plays, beginners;
  std::vector<int> maps;
  int wins[2] = {}, draws = 0, early = 0;  // right, left
  double seconds = 0;
  double own[3] = {};                             // kills, deaths and points of the player
  std::map<int, std::array<double, 3>> byWeapon;  // fighters, kills, deaths
};

class Levels : public FightTest {
 public:
  explicit Levels(int id) { map = id; }
  void TestBody() override { Play(1); }

  void Play(int count) {
    SetUp();
    std::printf("%s\n%5s %7s %6s %6s %5s %5s %5s %6s\n", GameCache::Map.Find(map)->Name.c_str(), "try", "seconds",
                "passed", "weapon", "lives", "falls", "harm", "coins");
    for (int i = 0; i < count; ++i) PlayOne(i);
    TakeLog();
    TearDown();
  }

 private:
  void PlayOne(int number) {
    Random::Seed(static_cast<uint32_t>(number + 1));
    MakeRoom();
    RoomInfo& room = *GameCache::RoomInfo;
    room.SetMFightStyle(FightStyle::闯关);
    room.RoomUserList.resize(1);
    room.mapId = map;
    room.RoomUserList[0]->UserEquips.WeaponID = 10001 + number % 4;
    room.RoomUserList[0]->TakeWeaponSkills();
    Enter();
    AutoPlay::Play();
    const double began = Time::Now();
    float harm = 0, health = 0;
    int coins = 0, lives = 3;
    // A try ends with the game, with a score for either side, or after half of Longest, 600
    // seconds.
    while (ScenesManager::IsGameRun() && !room.LeftScore && !room.RightScore && Time::Now() - began < Longest / 2) {
      RunFrames(1);
      const float now = Player().PlayerInfo->Hp->Cur();
      // health starts at 0, so the first frame gives a negative difference and adds nothing;
      // healing adds nothing either. 100, 70, 90, 80 makes 30 + 10 = 40.
      harm += std::max(0.0f, std::exchange(health, now) - now);
      coins = MonstersManager::GoldCount;
      lives = FightingUI::Instance->ReliveChange();
    }
    std::printf("%5d %7.0f %6s %6d %5d %5d %5.0f %6d", number + 1, Time::Now() - began, room.LeftScore ? "yes" : "no",
                room.RoomUserList[0]->UserEquips.WeaponID, lives, Player().PlayerInfo->PDie, harm, coins);
    const auto tell = [](std::string_view what, Vec3 at) {
      std::printf("  %s %.0f %.0f %.0f", std::string(what).c_str(), at.x, at.y, at.z);
    };
    // The printed line is still open here: a try that wasn't won goes on with where the player
    // stood, the state of the waves and the places of the guards that are left.
    if (!room.LeftScore) {
      tell("ends at", Player().Position());
      for (const Ref<SceneObject>& wave : LevelController::Instance->waves)
        std::printf("  %s %s", wave->Name().c_str(),
                    MonstersManager::IsGone(wave) ? "beaten"
                    : wave->ActiveSelf()          ? "fights"
                                                  : "waits");
      for (const Ref<MonsterCtrl>& monster : MonstersManager::Targets())
        if (monster->IsGuard()) tell(monster->Name(), monster->Position());
    }
    std::printf("\n");
    std::fflush(stdout);
    GameCache::LeaveFight();
    RunUntil([] { return !Loading::Instance && SceneObject::FindPath("Canvas/UIParent/ZhuChengUI(Clone)"); });
    RunSeconds(1);
  }
};

class Floor : public FightTest {
 public:
  Floor(int id, float apart) : apart(apart) { map = id; }
  void TestBody() override {
    SetUp();
    GameCache::RoomInfo->SetMFightStyle(FightStyle::闯关);
    GameCache::RoomInfo->RoomUserList.resize(1);
    GameCache::RoomInfo->mapId = map;
    Enter();
    std::printf("z\\x ");
    for (float x = -48; x <= 48; x += apart) std::printf("%4.0f", x);
    // z falls from row to row, so the greatest z is at the top. Steps of 3 give 21 rows of 33
    // places. apart must be above 0, or the loops don't end.
    for (float z = 30; z >= -30; z -= apart) {
      std::printf("\n%4.0f", z);
      for (float x = -48; x <= 48; x += apart) {
        const Hit ground = Physics::Ray({x, 20, z}, -Up, 40, SettingUtil::floorRayLayer);
        // Without a hit there is no point to ask about, so && stops there. Floor that can't be
        // reached from the player's place gets a dot, just as a hole does.
        const bool reached = ground && Nav::Reachable(Player().Position(), ground.point);
        reached ? std::printf("%4.0f", ground.point.y * 10) : std::printf("   .");
      }
    }
    std::printf("\n");
    TakeLog();
    TearDown();
  }
  const float apart;
};

class Look : public FightTest {
 public:
  Look(int what, std::string folder, double apart) : what(what), folder(std::move(folder)), apart(apart) {
    drawing = true;
  }
  void TestBody() override {
    SetUp();
    std::filesystem::create_directories(folder);
    RoomInfo& room = *GameCache::RoomInfo;
    // The number is tried as the id of a map first. If there is none, the first row of that kind
    // whose MapSID is 1 serves, so 401 can mean a level and 1102 a kind. One of the two must fit.
    const GameMap* row = GameCache::Map.Find(what);
    for (const GameMap& other : GameCache::Map)
      if (!row && other.Type == what && other.MapSID == 1) row = &other;
    const auto style = static_cast<FightStyle>(row->Type);
    room.SetMFightStyle(style);
    room.mapId = map = row->ID;
    if (style == FightStyle::闯关)
      room.RoomUserList.resize(1);
    else
      for (int seat = 5; seat <= 6; ++seat) AddSeat(seat);
    Enter();
    Take();
    AutoPlay::Play();
    // after moves on only once the fight is over, so the loop takes up to 16 more pictures from
    // then on, and stops at 80 in all.
    for (int after = 0; after < 16 && taken < Most;) {
      const bool feasts = style == FightStyle::闯关 && room.LeftScore;
      RunSeconds(!ScenesManager::IsGameRun() ? 1 : feasts ? 0.4 : apart);
      // after++ runs only when the game has ended. The result is handed in on the fifth such
      // round, so four pictures show the end before it, and up to twelve follow.
      if (!ScenesManager::IsGameRun() && after++ == 4)
        GameDelegateMgr::CallSettlementCallBack(Json::Of({{"tp", 11},
                                                          {"iswin", room.LeftScore > room.RightScore},
                                                          {"cnt1", room.LeftScore},
                                                          {"cnt2", room.RightScore}}));
      Take();
    }
    TakeLog();
    TearDown();
  }

 private:
  void Take() {
    const std::vector<uint8_t> bytes = Screen::Picture()->EncodePng();
    // The first file gets 101 and the last possible one 180: three digits throughout, so names
    // sort in the order of time.
    std::ofstream(Format("{}/{}-{}.png", folder, what, 100 + ++taken), std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  }
  const int what;
  const std::string folder;
  const double apart;
  static constexpr int Most = 80;
  int taken = 0;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc < 4) return 1;
  Files::SetShipped(SHIPPED_FOLDER);
  const std::string_view command = argv[1];
  const int which = std::atoi(argv[2]);
  if (command == "fights")
    Fights(which, argc > 4 ? argv[4] : "").Play(std::atoi(argv[3]));
  else if (command == "level")
    Levels(which).Play(std::atoi(argv[3]));
  else if (command == "floor")
    Floor(which, static_cast<float>(std::atof(argv[3]))).TestBody();
  else if (command == "look")
    Look(which, argv[3], argc > 4 ? std::atof(argv[4]) : 10).TestBody();
}
