/*
 * Shows how long the search has lasted, and on the owner's side also widens it step by step from a
 * coroutine. Only the owner runs that, so one member speaks for the whole team.
 */
#include "lobby/team/MarryUI.h"

#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "lobby/team/TeamRoom.h"
#include "net/ServerAPI.h"
#include "ui/Screens.h"

static const Screens::Is screen("MarryUI", [](int) { MarryUI::Show(); });

void MarryUI::Show() {
  Open("marry",
       [](MarryUI& window) {
         if (!TeamRoom::IsMatching()) window.Close();  // that ended while it was loaded
       },
       {.once = true});
}

void MarryUI::OnStarted() {
  const Ref<UIWrapper> stop = (*Window())["Exc"];
  stop->SetShow(GameCache::TeamInfos->IsRoomOwner());
  stop->BindClick([] {
    const TeamInfo& team = *GameCache::TeamInfos;
    if (team.mstate < 1) ServerAPI::TeamOPMatchingStop(team.Tid);
  });
  if (GameCache::TeamInfos->IsRoomOwner()) Run(ChangRang());
}

// Whoever waits longer takes wider matches, and then robots. A battle royale waits for people.
Routine MarryUI::ChangRang() {
  constexpr int Seats = 8;
  constexpr double Step = 5;  // seconds
  const TeamInfo& team = *GameCache::TeamInfos;
  co_await NextFrame();
  // After 5 seconds rang is 0 and nothing is sent; after 10 it is 1 and robots is -3, sent as 0.
  // The first robot is asked for after 30 seconds. A team of four goes up to 4 robots at 45
  // seconds, because 5 + 4 would exceed the eight seats.
  for (int rang = -1, robots = -5; team.teammode != static_cast<int>(FightStyle::大逃杀);) {
    co_await Seconds(Step);
    rang = std::min(rang + 1, 1);
    ++robots;
    if (rang == 1 && robots + static_cast<int>(team.UserList.size()) <= Seats)
      ServerAPI::TeamOPChangeRang(rang, std::to_string(std::max(robots, 0)));
  }
}

void MarryUI::OnFrame() {
  (*Window())["Time/Text"]->SetText(UtilTool::GetTimeFormat(static_cast<int>(now), UtilTool::TimeType::分));
  now += Time::Delta();
}
