// The first fight against robots. The instructor says what counts; then the right word comes at the right moment.
#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RobotBehaviorManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/FlyUIController.h"
#include "tutorial/Courses.h"

namespace {

// The fight waits while she talks.
class Standstill {
 public:
  Standstill() { Hold(true); }
  ~Standstill() { Hold(false); }
  Standstill(const Standstill&) = delete;

 private:
  static void Hold(bool on) {
    if (!ScenesManager::IsGameRun()) return;  // it ended meanwhile
    Fight::Now()->isInGuiderTime = on;
    GameCache::InitRobot(!on);
  }
};

// What he has yet to try.
struct Novice {
  bool hasUltimate = false, usedUltimate = false;
  bool mayJump = false;  // he fell, and hasn't opened the map since
  int falls = 0;

  // His ultimate is ready early, and again until he has used it.
  void Look() {
    constexpr float Ready = 25;  // seconds
    PlayerInfo& own = *GameCache::MainPlayer()->PlayerInfo;
    const bool fell = std::exchange(falls, own.PDie) != own.PDie;
    const bool isFull = own.Energy.Cur >= own.Energy.Max;
    usedUltimate |= hasUltimate && !isFull && !fell;
    hasUltimate = isFull && !usedUltimate;
    if (!isFull && !usedUltimate && Fight::Now()->ServerMSGClockTime > Ready) own.Energy.Add(own.Energy.Max);
    mayJump = (mayJump || fell) && !FlyUIController::Instance->IsOpenMiniMap();
  }
};

bool IsBetween(float time, float from, float to) { return time > from && time < to; }

// The first one that is due is shown.
struct Hint {
  const char* place;  // on the fight's screen
  const char *touch, *keys;
  bool (*isDue)(const Novice&);
};
constexpr Hint Hints[] = {
    {"HeadImg/LeftScore", "最后十秒！涂得多的一方获胜", "最后十秒！涂得多的一方获胜",
     [](const Novice&) { return Fight::Now()->downTime() < 10; }},
    {"ChangeEmpty", "点击回墨", "按 {Form} 键回墨",
     [](const Novice&) { return FightingUI::Instance->UIInkNoEnough->IsShow(); }},
    {"EngSkill", "能量满了！点击放出大招", "能量满了！按 {Ultimate} 键放出大招",
     [](const Novice& he) { return he.hasUltimate && FightingUI::Instance->UISkill->IsShow(); }},
    {"MiniMap", "点开地图，一跃回到前线", "按 {Map} 键打开地图，一跃回到前线",
     [](const Novice& he) { return he.mayJump && !GameCache::MainPlayer()->PlayerInfo->Hp->IsDie(); }},
    {nullptr, "按住射击，边跑边涂", "按住鼠标{Fire}，边跑边涂",
     [](const Novice&) { return IsBetween(Fight::Now()->ServerMSGClockTime, 2, 10); }},
};

// An opponent as new as he is: it stops and looks around, again and again.
Routine Dawdle(Ref<PlayerControllerManager> robot, double first) {
  constexpr double Rests = 2.5, Acts = 4;
  co_await Seconds(first);
  while (robot && robot->robotBehaviorManager) {
    robot->robotBehaviorManager->DisableBehaviorTree();
    co_await Seconds(Rests);
    if (robot && robot->robotBehaviorManager) robot->robotBehaviorManager->InitAndBegin();
    co_await Seconds(Acts);
  }
}

}  // namespace

Routine Courses::Arena(Ref<GuiderUI> ui) {
  {
    const Standstill still;
    co_await ui->ShowChooseUI(
        "你的第一场战斗！一分钟内把地面涂成自己的颜色，<color=#e0861a>涂得多的一方获胜</color>。");
  }
  double first = 1;
  for (const auto& [id, fighter] : GameCache::playerDic)
    if (fighter && fighter->robotBehaviorManager && !fighter->PlayerInfo->IsMainPlayerFriendly)
      ui->Run(Dawdle(fighter, first += 1.5));
  Novice he;
  for (const Hint* shown = nullptr; !FightingUI::Instance->IsGameTimeOver(); co_await NextFrame()) {
    he.Look();
    const Hint* const due = std::ranges::find_if(Hints, [&he](const Hint& hint) { return hint.isDue(he); });
    if (due == shown) continue;
    shown = due;
    ui->HideHint();
    if (due == std::end(Hints)) continue;
    ui->ShowHint(due->place ? FightingUI::Instance->Object().Find(due->place) : nullptr, due->touch, due->keys);
  }
}
