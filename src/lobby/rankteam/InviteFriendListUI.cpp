/*
 * Fetches the friends who can be invited, lists them in a scrolling window and sends them
 * invitations to a rank room. Opening the screen by name asks the server first; when the reply is
 * good, the ready room, if there is one, slides its panels away and Show() then opens the window.
 * OnStarted() binds the closing buttons and fills the rows from `friends`, which Show() has set
 * before. Closing slides the ready room's panels back.
 */
#include "lobby/rankteam/InviteFriendListUI.h"

#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "lobby/rankteam/RankRoomReadyUI.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<InviteFriendItem> row;
const RegisterComponent<InviteFriendListUIMono> view;
// `show` holds its own copy of the reply's data, since it may run only when the panels have gone,
// after this callback has returned.
const Screens::Is screen("InviteFriendListUI", [](int) {
  FightLinkUtil::Send("InviteFriend", Json::Of({}), [](const Reply& reply) {
    if (!reply) return;
    const auto show = [data = reply.json] { InviteFriendListUI::Show(data); };
    RankRoomReadyUI::Instance ? RankRoomReadyUI::Instance->FriendCloseAnimator(show) : show();
  });
});

// State 0 and 1 have texts of their own; with another number a `grid` of 1 or more means a team
// room, and otherwise the text stays empty.
std::string StateOf(const Json& friendly) {
  constexpr int Idle = 0, Fights = 1;
  const int state = friendly["state"].Int();
  if (state == Idle) return "<color=#00AAFFFF>主城空闲中</color>";
  if (state == Fights) return "<color=#E8BB05>竞技场战斗中</color>";
  return friendly["grid"].Int() >= 1 ? "战队赛房间中" : "";
}

}  // namespace

void InviteFriendListUI::Show(const Json& data) {
  Open("invitefriendlist", [friends = data["cfs"].Items()](InviteFriendListUI& window) { window.friends = friends; });
}

void InviteFriendListUI::OnStarted() {
  for (const Ref<UIWrapper>& close : {View->CloseBtn, View->Close})
    close->BindClick([this] {
      // The ready room may have closed since the list was opened, so it is looked up at the click.
      if (RankRoomReadyUI::Instance) RankRoomReadyUI::Instance->FriendOpenAnimator();
      Close();
    });
  LoadFriendItem();
}

void InviteFriendListUI::LoadFriendItem() {
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    Fill(*node->Get<InviteFriendItem>(), friends[static_cast<size_t>(index)]);
  });
  View->Content->Init(static_cast<int>(friends.size()));
  View->mEmpty->SetActive(friends.empty());
}

void InviteFriendListUI::Fill(InviteFriendItem& row, const Json& friendly) {
  RoleFriend player;
  player.FriendID = friendly["uid"].Int();
  player.baseinfo.name = friendly["name"].String();
  player.baseinfo.sex = friendly["sex"].Int();
  player.baseinfo.color = friendly["cc"].Int();
  player.baseinfo.eyeColor = friendly["ec"].Int();
  player.baseinfo.step = friendly["step"].Int();
  player.TireId = friendly["tire"].Int();
  player.ClothId = friendly["cloth"].Int();
  row.Show(player);
  row.mGrade->Set(UIService::GetStep(player.baseinfo.step));
  row.state->Set(StateOf(friendly));
  ItemClick(row, player.FriendID);
}

void InviteFriendListUI::ItemClick(InviteFriendItem& row, int cfid) {
  // The friend's number is captured by value, so the click stays with the friend whom Fill() put
  // into this row.
  row.invite->BindClick([this, cfid] {
    constexpr int RankRoom = 3;
    if (_invitelist.contains(cfid)) return Msg::ShowMsgErr("邀请已发出！");
    FightLinkUtil::Send("InviteJoinGameRoom", Json::Of({{"cfid", cfid}, {"rmtp", RankRoom}}),
                        {*this, [this, cfid](const Reply& reply) {
                           if (!reply) return;
                           Msg::ShowMsgSucc("邀请成功！");
                           // Entered only after the server has agreed, so an invitation that
                           // failed can be sent again.
                           _invitelist.insert(cfid);
                         }});
  });
}
