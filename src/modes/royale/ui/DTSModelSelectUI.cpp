/*
 * Offers a battle royale alone or with a team. A button only asks the server for a team; the way
 * on to the room's window leads through the change of the team info that follows.
 */
#include "modes/royale/ui/DTSModelSelectUI.h"

#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/TeamInfo.h"
#include "engine/ui/widgets.h"
#include "modes/royale/ui/DTSRoomReadyUI.h"
#include "net/ServerAPI.h"
#include "ui/Screens.h"
#include "ui/UITool.h"

static const RegisterComponent<DTSModelSelectUIMono> view;
static const Screens::Is screen("DTSModelSelectUI", [](int) { DTSModelSelectUI::Show(); });

void DTSModelSelectUI::OnStarted() {
  View->BackBtn->BindClick([this] { Close(); });
  const auto form = [this](TeamMatchType type) {
    return [this, type] {
      // Set before the request, and for both kinds, so that choosing a team clears what an earlier
      // solo choice left.
      GameCache::TeamInfos->matchesAtOnce = type == TeamMatchType::Solo;
      ServerAPI::TeamOPCreatTeam(static_cast<int>(type), static_cast<int>(FightStyle::大逃杀),
                                 {*this, UITool::JoinTeamFaild});
    };
  };
  View->SoloBtn->BindClick(form(TeamMatchType::Solo));
  View->MoreBtn->BindClick(form(TeamMatchType::More));
  GameDelegateMgr::RegTeamInfoChange(*this, [this] { DTSTeamInfoChangeCallBack(); });
}

void DTSModelSelectUI::DTSTeamInfoChangeCallBack() {
  const TeamInfo& team = *GameCache::TeamInfos;
  // Other changes of the team arrive here too: only an existing battle royale team, with this
  // window active, opens the room.
  if (team.Tid > 0 && team.teammode == static_cast<int>(FightStyle::大逃杀) && Object().Active())
    DTSRoomReadyUI::Show(team.ttp);
}
