/*
 * Lists the friends the servers name for rank teams, each with his grade and what he is doing. The
 * data comes before the window: the screen's opener sends the request, and only a good answer
 * calls Show, which stores it for OnStarted. A press on a row hands the friend's team and id to
 * OprInviteFriendUI.
 */
#include "social/friends/RankFriendListUI.h"

#include "data/Role.h"
#include "data/Take.h"
#include "engine/ui/widgets.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "social/friends/OprInviteFriendUI.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<RankFriendItem> row;
const RegisterComponent<RankFriendListUIMono> view;

const Screens::Is screen("RankFriendListUI", [](int) {
  constexpr int OfRankTeams = 1;
  // No window exists yet to tie the answer to, so it hangs on a scope that lasts as long as the
  // program.
  static const Scope always;
  FightLinkUtil::Send("InviteFriend", Json::Of({{"lt", OfRankTeams}}), {always, [](const Reply& reply) {
                                                                          if (reply) RankFriendListUI::Show(reply.json);
                                                                        }});
});

// One uid serves as both FriendID and roleId.
RoleFriend PlayerOf(const Json& entry) {
  RoleFriend player;
  player.FriendID = entry["uid"].Int();
  player.baseinfo = {.roleId = player.FriendID,
                     .name = entry["name"].String(),
                     .sex = entry["sex"].Int(),
                     .color = entry["cc"].Int(),
                     .eyeColor = entry["ec"].Int(),
                     .step = entry["step"].Int()};
  player.TireId = entry["tire"].Int();
  player.ClothId = entry["cloth"].Int();
  return player;
}

const char* StateOf(int state, int team) {
  // The team counts only when the state is neither 0 nor 1: state 2 with team 15 gives 战队赛房间中,
  // state 2 with team 0 gives no text.
  return state == 0 ? "空闲中" : state == 1 ? "战斗中" : team > 0 ? "战队赛房间中" : "";
}

}  // namespace

void RankFriendListUI::Show(const Json& data) {
  Open("rankfriendlist", [data](RankFriendListUI& window) { window.data = data; }, {.once = true});
}

void RankFriendListUI::OnStarted() {
  const Json::Array& friends = ListUnder(data, "cfs");
  View->CloseBtn->BindClick([this] { Close(); });
  View->mEmpty->SetActive(friends.empty());
  // The capture copies the whole array, though `friends` is a reference, so rows filled later
  // while scrolling still find their entries.
  View->Content->SetOnInitializeItem([friends](const Ref<SceneObject>& item, int index) {
    const Json& entry = friends[static_cast<size_t>(index)];
    const RoleFriend player = PlayerOf(entry);
    const int team = entry["grid"].Int();
    RankFriendItem& row = *item->Get<RankFriendItem>();
    row.Show(player);
    row.mGrade->Set(UIService::GetStep(player.baseinfo.step));
    row.state->Set(StateOf(entry["state"].Int(), team));
    row.UIItem().BindClick([team, id = player.FriendID] { OprInviteFriendUI::Show(team, id); });
  });
  // Comes after the filler is set, and its count keeps each index within the array.
  View->Content->Init(static_cast<int>(friends.size()));
}
