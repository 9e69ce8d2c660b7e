#include "lobby/team/MarryUI.h"

#include "core/GameCache.h"
#include "core/UtilTool.h"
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
}

void MarryUI::OnFrame() {
  (*Window())["Time/Text"]->SetText(UtilTool::GetTimeFormat(static_cast<int>(now), UtilTool::TimeType::分));
  now += Time::Delta();
}
