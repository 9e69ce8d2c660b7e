// Screens of earlier versions, by the names that patches and templates may still use: what does their job now.
#include "core/GameEnums.h"
#include "fight/flow/MapAction.h"
#include "lobby/CustomInviteFriendUI.h"
#include "ui/Screens.h"

namespace {

void Match(int) { MapAction::EnterMatchScene(); }
void City(int) { MapAction::EnterZhucheng(); }

const Screens::Is team("FightTeamUI", Match), matching("FightMarryUI", Match), clock("MarryUI", Match),
    oldest("ZhuchengUIOld", City),
    invite("InviteFriendListUI", [](int) { CustomInviteFriendUI::Show(RoomMatchType::战阶赛); }),
    follow("OprInviteFriendUI", [](int) { Screens::Open("RankFriendListUI"); }),
    brawl("LdFourTishiUI", [](int) { Screens::Open("FuzionUI"); });

}  // namespace
