/*
 * Offers two things to do with one friend: open his page or ask to join his rank team. Show stores
 * both ids before the window starts, and the buttons read them when pressed.
 */
#include "social/friends/OprInviteFriendUI.h"

#include "data/Role.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "social/friends/RankFriendListUI.h"
#include "ui/Msg.h"
#include "ui/Screens.h"

// Opened by name there is only a role's id; with rrid 0 following him ends in the message that he
// is in no team.
static const Screens::Is screen("OprInviteFriendUI", [](int uid) { OprInviteFriendUI::Show(0, uid); });

void OprInviteFriendUI::Show(int rrid, int uid) {
  Open("oprinvitefriend",
       [=](OprInviteFriendUI& popup) {
         popup.rrid = rrid;
         popup.uid = uid;
       },
       {.once = true});
}

void OprInviteFriendUI::OnStarted() {
  UIWrapper& window = *Window();
  window["Back"]->BindClick([this] { Close(); });
  window["check"]->BindClick([this] { Screens::Open("PersonUI", uid); });
  window["invite/Text"]->SetText("跟进游戏");
  window["invite"]->BindClick([this] { Follow(); });
}

// The team's room opens as soon as the servers tell of it.
void OprInviteFriendUI::Follow() {
  if (rrid < 1) return Msg::ShowMsgErr("好友不在战阶队伍中！");
  FightLinkUtil::Send("JoinRankTeam", Json::Of({{"rrid", rrid}, {"gid", Role::OwnId()}}),
                      {*this, [this](const Reply& reply) {
                         // After a failure the popup stays, so the player can press again.
                         if (!reply) return;
                         Close();
                         // The popup can also be opened without the list behind it, so Instance
                         // may be null.
                         if (RankFriendListUI::Instance) RankFriendListUI::Instance->Close();
                       }});
}
