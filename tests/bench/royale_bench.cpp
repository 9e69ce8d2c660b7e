// Whole battle royales: robots against each other, and the player's program in his place.
//
// "royale_bench": nine rounds, sixteen in teams of four and twelve and thirty-two alone on each of the three plans.
// Prints for each how many lived after a minute, when the zone first shrank and after three, when it ended, how long
// the last two teams were alone, and how long anybody stood in the water. "royale_bench told" also names everybody who
// went out, and where the last ones are.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <set>
#include <string_view>

#include "data/RoomInfo.h"
#include "engine/assets/files.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/model/AppendObjectController.h"
#include "modes/robots/AutoPlay.h"
#include "modes/royale/DtsItems.h"
#include "modes/royale/DtsReferee.h"
#include "tests/fight/FightFixture.h"

namespace {

constexpr int FirstShrink = 90;  // seconds; of all plans
constexpr float Sea = -1.7f;     // metres; the beach goes down to it

class Round : public FightTest {
 public:
  Round(int fighters, int team, int plan, bool isTold) : fighters(fighters), team(team), plan(plan), isTold(isTold) {}

  void TestBody() override {
    constexpr int Longest = 900;
    SetUp();
    MakeIsland(fighters, team, plan);
    Enter();
    AutoPlay::Play();
    bool isWon = false;
    DtsReferee::Now()->won.Add(scope, [&](int) { isWon = true; });
    int seconds = 0, three = 0, alone = 0, wet = 0, better = 0;
    for (; seconds < Longest && !isWon && ScenesManager::IsGameRun(); ++seconds) {
      RunSeconds(1);
      const int alive = Look(seconds, wet);
      if (seconds == 60) minute = alive;
      if (seconds == FirstShrink) shrink = alive, better = Armed();
      if (seconds == 180) three = alive;
      if (Teams() == 2 && !alone) alone = seconds;
      if (isTold && alone && seconds % 10 == 0) TellLast(seconds);
    }
    std::printf(
        "%d in teams of %d, plan %d: %2d after a minute, %2d at %d s (%d with a better weapon), %2d after three, "
        "over after %d s, the last two teams alone for %d s, %d s in the water, %zu mechs called\n",
        fighters, team, plan, minute, shrink, FirstShrink, better, three, seconds, alone ? seconds - alone : 0, wet,
        drivers.size());
    std::fflush(stdout);
    TakeLog();
    TearDown();
  }

  int minute = 0, shrink = 0;  // who lived then

 private:
  static const RoomInfo::Seats& Everybody() { return GameCache::RoomInfo->FightRoomUserList; }

  static size_t Teams() {
    std::set<int> teams;
    for (const RoomInfo::Seat& seat : Everybody())
      if (seat->HpDieState == DieState::未死亡) teams.insert(seat->teamNumber);
    return teams.size();
  }

  static int Armed() {
    return static_cast<int>(std::ranges::count_if(Everybody(), [](const RoomInfo::Seat& seat) {
      constexpr int Weapon = 101, First = 1001001;
      const DTSItem* const worn = DtsItems::Worn(static_cast<uint8_t>(seat->Loc()), Weapon);
      return worn && worn->ItemId != First && seat->HpDieState != DieState::死亡;
    }));
  }

  static void TellLast(int second) {
    for (const RoomInfo::Seat& seat : Everybody())
      if (seat->HpDieState == DieState::未死亡)
        std::printf("%4d s  %s is at %.0f, %.0f, %.0f with %.0f points and %.0f%% ink\n", second, seat->name.c_str(),
                    seat->pcm->Position().x, seat->pcm->Position().y, seat->pcm->Position().z,
                    seat->PlayerInfo->Hp->Cur(), 100 * seat->PlayerInfo->Ink.GetProportion());
  }

  int Look(int second, int& wet) {
    int alive = 0;
    for (const RoomInfo::Seat& seat : Everybody()) {
      if (seat->HpDieState == DieState::死亡) {
        if (out.insert(seat->gid).second && isTold)
          std::printf("%4d s  %s of team %d is out at %.0f, %.0f\n", second, seat->name.c_str(), seat->teamNumber,
                      seat->pcm->Position().x, seat->pcm->Position().z);
        continue;
      }
      ++alive;
      if (seat->pcm && seat->pcm->appendObjectController->JiJiaObject) drivers.insert(seat->gid);
      wet += seat->pcm && seat->pcm->Position().y < Sea;
    }
    return alive;
  }

  int fighters, team, plan;
  bool isTold;
  std::set<int> out, drivers;
};

}  // namespace

// Each round has a process of its own; three of them run side by side.
int main(int count, char** arguments) {
  constexpr int Plans = 3;
  const bool isTold = count > 1 && std::string_view(arguments[1]) == "told";
  Files::SetShipped(SHIPPED_FOLDER);
  for (const auto& [fighters, team] : {std::pair(16, 4), {12, 1}, {32, 1}}) {
    int answers[2], lived[2] = {}, sum[2] = {};
    if (pipe(answers)) return 1;
    for (int plan = 1; plan <= Plans; ++plan)
      if (fork() == 0) {
        Round round(fighters, team, plan, isTold);
        round.TestBody();
        const int alive[] = {round.minute, round.shrink};
        _exit(write(answers[1], alive, sizeof alive) != sizeof alive);
      }
    for (int plan = 1; plan <= Plans; ++plan) {
      if (read(answers[0], lived, sizeof lived) != sizeof lived) return 1;
      sum[0] += lived[0], sum[1] += lived[1];
    }
    std::printf("of %d: %.1f after a minute, %.1f when the zone first shrinks\n", fighters, sum[0] / 3.0, sum[1] / 3.0);
  }
  while (wait(nullptr) > 0) continue;
  return 0;
}
