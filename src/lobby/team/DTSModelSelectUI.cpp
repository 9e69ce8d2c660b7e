/*
 * Asks the server for a battle royale team of the chosen type and opens the ready room when news
 * of that team arrives, not on the reply to the request.
 */
#include "lobby/team/DTSModelSelectUI.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "engine/ui/widgets.h"
#include "lobby/team/DTSRoomReadyUI.h"
#include "net/ServerAPI.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<DTSModelSelectUIMono> view;
static const Screens::Is screen("DTSModelSelectUI", [](int) { DTSModelSelectUI::Show(); });

void DTSModelSelectUI::Show() { Open("dtsmodelselectui", {}, {.once = true}); }

void DTSModelSelectUI::OnStarted() {
  View->BackBtn->BindClick([this] { Close(); });
  View->SoloBtn->BindClick([this] { CreatTeam(TeamMatchType::Solo); });
  View->MoreBtn->BindClick([this] { CreatTeam(TeamMatchType::More); });
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { DTSTeamInfoChangeCallBack(); });
}

void DTSModelSelectUI::CreatTeam(TeamMatchType type) {
  ServerAPI::TeamOPCreatTeam(static_cast<int>(type), static_cast<int>(FightStyle::大逃杀),
                             {*this, UITool::JoinTeamFaild});
}

void DTSModelSelectUI::DTSTeamInfoChangeCallBack() {
  const TeamInfo& team = *GameCache::TeamInfos;
  // The listener hears of other teams too, so no team, another mode or an inactive window ends
  // here. Otherwise the team's own type, not the button pressed, decides how the ready room looks.
  if (team.Tid < 1 || team.teammode != static_cast<int>(FightStyle::大逃杀) || !Object().Active()) return;
  DTSRoomReadyUI::Show(team.ttp);
}
