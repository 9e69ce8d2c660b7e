/*
 * Follows invitations into rooms and teams, and sends or answers them. Rooms are joined with a
 * single request whose reply opens the screen. Teams take longer: the request is sent, then a
 * routine waits until the cached team is the one asked for, and only then changes the scene. For
 * rank battles the order is reversed, with the scene entered first and the team joined from there.
 * The routines hang on LiveForEver, not on a window that may close.
 */
#include "social/InviteTool.h"

#include "core/ChatInfo.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/FightRules.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/routine.h"
#include "lobby/RoomScreens.h"
#include "lobby/marry/FightTeamUI.h"
#include "lobby/rankteam/StepModelSelectUI.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"
#include "ui/Says.h"
#include "ui/UITool.h"

namespace {

// The screen is opened from the reply, and only from a good one.
void JoinRoom(const Json& invitation, RoomMatchType type, std::function<void()> show) {
  ServerAPI::JoinPasswordGameRoom(type, invitation["grid"].Int(), "", invitation["inviteid"].Int(),
                                  {*LiveForEver::Instance, [show = std::move(show)](const Reply& reply) {
                                     if (reply) show();
                                   }});
}

// Joins, and goes where the team is once it has him: news of other teams don't count.
Routine JoinTeam(int team, int inviter, void (*enter)()) {
  constexpr double LongestWait = 10;
  // Shared with the reply, which may still come after the routine has given up at the end of its
  // 10 seconds.
  auto failed = std::make_shared<bool>(false);
  ServerAPI::TeamOPJoinTeam(team, inviter, "", {*LiveForEver::Instance, [failed](const Reply& reply) {
                                                  *failed = !reply;
                                                  UITool::JoinTeamFaild(reply);
                                                }});
  const double end = Time::Now() + LongestWait;
  // A good reply isn't enough: the team counts as joined when the cache holds its number. Waiting
  // for 7, a change to 5 doesn't end the wait.
  const auto joined = [team] { return GameCache::TeamInfos->Tid == team; };
  co_await Until([=] { return joined() || *failed || Time::Now() > end; });
  // After a failure or 10 seconds without the team he stays where he is.
  if (joined()) enter();
}

void JoinTeamOf(const Json& invitation, void (*enter)()) {
  StartRoutine(*LiveForEver::Instance, JoinTeam(invitation["grid"].Int(), invitation["inviteid"].Int(), enter));
}

}  // namespace

void InviteTool::BeInvitedToCustomFight(const Json& invitation) {
  JoinRoom(invitation, RoomMatchType::自定义, [] { RoomInfoUI::Show(); });
}
void InviteTool::BeInvitedToDaLuanDou(const Json& invitation) {
  ServerAPI::JoinGameRoom(invitation["grid"].Int(),
                          [](const Reply& reply) { reply ? LuanDouRoomInfoUI::Show() : UITool::JoinTeamFaild(reply); });
}
void InviteTool::BeInvitedToPiPeiSai(const Json& invitation) {
  // With an opr field the invitation is handed to FightTeamUI, and JoinTeamOf isn't used.
  if (invitation.Has("opr")) return FightTeamUI::Join(invitation["grid"].Int());
  JoinTeamOf(invitation, MapAction::EnterMatchScene);
}
void InviteTool::BeInvitedToDTS(const Json& invitation) { JoinTeamOf(invitation, MapAction::EnterMatchScene); }

// The place of rank battles comes first: it opens the ready room as soon as there is a team.
static Routine StartSendJoinRankTeam(Json invitation) {
  const auto isThere = [] { return StepModelSelectUI::Instance && !MapAction::gLoadingUIShow; };
  const auto isOnHisWay = [] { return MapAction::gGammeScenesStat == GammeScenesStat::战阶赛; };
  // Goes on when StepModelSelectUI exists and no loading screen is shown, or at once when he turns
  // to another scene; in that case no request is sent.
  co_await Until([=] { return isThere() || !isOnHisWay(); });
  if (isOnHisWay())
    ServerAPI::TeamOPJoinTeam(invitation["grid"].Int(), invitation["inviteid"].Int(), "",
                              [](const Reply& reply) { UITool::JoinTeamFaild(reply); });
}

void InviteTool::BeInvitedToZhanjieSai(const Json& invitation) {
  // Entered before the routine starts, since that gives up as soon as the scene state is another
  // one. Who is there already isn't sent in again.
  if (MapAction::gGammeScenesStat != GammeScenesStat::战阶赛) MapAction::EnterZhanJieScene();
  StartRoutine(*LiveForEver::Instance, StartSendJoinRankTeam(invitation));
}

void InviteTool::GetRefuseInviteMsg(int inviter) { ServerAPI::FriendOPRefuseInvite(inviter); }

void InviteTool::BerefuseInvite(const Json& notice) {
  const std::string name = Plain(notice["name"].String());
  Msg::ShowMsgColor(name + "拒绝了你的邀请请求", {{name, 4}, {"拒绝了你的邀请请求", 1}});
}

void InviteTool::SendInviteToChat() {
  constexpr int RoomInvitation = 4;
  const RoomInfo& room = *GameCache::RoomInfo;
  const GameMap* const map = GameCache::Map.Find(room.mapId);
  // A map that isn't in the table is named by the room's own ugcMapName.
  const std::string text = Format("正在寻找队友参与{}地图的{}比赛，当前人数：{}/{}.", map ? map->Name : room.ugcMapName,
                                  FightRules::NameOf(room.MFightStyle()), room.RoomUserList.size(), room.PersonLimit);
  const Json request = Json::Of(
      {{"rg", RoomInvitation}, {"grid", room.grid}, {"rtp", static_cast<int>(room.MRoomMatchType)}, {"msg", text}});
  FightLinkUtil::Send("SendMessage", request, Says("邀请已发出！"));
}

void InviteTool::JoinFromChat(const ChatInfo& line, const std::function<void()>& joined) {
  // He is in that room already, so no request is sent.
  if (line.grid == GameCache::RoomInfo->grid) return joined();
  constexpr int BrawlRoom = 11;  // what servers call one in their lines; who calls from it says its RoomMatchType
  // Either number opens the brawl's room screen: 11, or the value of 大乱斗.
  const bool brawl = line.rtp == BrawlRoom || line.rtp == static_cast<int>(RoomMatchType::大乱斗);
  JoinRoom(Json::Of({{"grid", line.grid}, {"inviteid", line.sendId}}), static_cast<RoomMatchType>(line.rtp),
           [brawl, joined] {
             brawl ? LuanDouRoomInfoUI::Show() : RoomInfoUI::Show();
             joined();
           });
}
