#include "net/ServerAPI.h"

#include "core/Debuger.h"
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Guild.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "net/FightLinkUtil.h"
#include "net/ShowPing.h"
#include "ui/Msg.h"

template class ServerRows<void>;

static const Scope always;
static const bool announces = [] {
  PrefsService::FunctionAnnounced.Add(always, [](int func, const OnReply& callBack) {
    ServerAPI::UserOP(Json::Of({{"tp", 5}, {"func", std::to_string(func)}}), callBack);
  });
  return true;
}();

namespace {

enum Command {
  Logout = 8,
  Room = 11,
  User = 13,
  Fight = 14,
  Chat = 23,
  Team = 29,
  Gift = 31,
  DtsRoom = 34,
  NewYear = 35,
  Friends = 53,
  GuildCommand = 61,
  Position = 65
};
constexpr int NewYearEvent = 35;

// What the client knows better than the caller.
Json Known(std::string_view key) {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (key == "ms") return ShowPing::AveragePing();
  if (key == "model") return static_cast<int>(room.MFightStyle());
  if (key == "mapid") return room.mapId;
  if (key == "tid") return NewYearEvent;
  return {};
}

bool IsEmpty(const Json& value) { return value.IsText() ? value.String().empty() : value.Number() == 0; }

bool IsOpen(int command) {
  if (command == Friends) return ServerAPI::isOpenFriend;
  if (command == GuildCommand) return ServerAPI::isOpenGuild;
  return command != Team || ServerAPI::isOpenStep;
}

// What only tells the server something: the player goes on at once, and two of a kind may be under way.
bool IsNotice(int command, int tp) {
  constexpr int LessonBegun = 3, FunctionShown = 5, TipUsed = 6, InvitationRefused = 8;
  return command == Logout || command == Fight ||
         (command == User && (tp == LessonBegun || tp == FunctionShown || tp == TipUsed)) ||
         (command == Friends && tp == InvitationRefused);
}

// "x#item,count;..." between "##": the own bag after a change.
void TakeBag(const Json& reply) {
  if (!reply.Has("bag") || !GameCache::GameUserInfo) return;
  std::vector<CharacterItem>& bag = GameCache::GameUserInfo->DTSCharacterItemList;
  bag.clear();
  const std::string text = Replace(reply["bag"].String(), "##", "\n");
  for (const std::string_view piece : Split(text, "\n")) {
    const std::vector<std::string_view> parts = Split(piece, "#");
    if (parts.size() < 2) continue;
    for (const std::string_view entry : Split(parts[1], ";")) {
      const std::vector<std::string_view> fields = Split(entry, ",");
      if (fields.size() > 1 && ToInt(fields[0]) > 0 && ToInt(fields[1]) > 0)
        bag.push_back({.ItemID = ToInt(fields[0]), .Qty = ToInt(fields[1])});
    }
  }
  GameDelegateMgr::CallDTSFightBagChange();
}

}  // namespace

void AskServer(int command, int tp, const RequestKeys& keys, std::vector<Json> values, OnReply callBack) {
  Json request = Json::Of({});
  if (command != Logout && command != Room) request.Set("tp", tp);
  size_t next = 0;
  for (std::string_view key : keys) {
    if (key.empty()) break;
    if (key[0] == '=') {
      request.Set(key.substr(1), Known(key.substr(1)));
      continue;
    }
    Json& value = values[next++];
    const bool optional = key[0] == '?';
    if (!optional || !IsEmpty(value)) request.Set(key.substr(optional), std::move(value));
  }
  if (command == Room) return ServerAPI::RoomCmdOpr(tp, std::move(request), std::move(callBack));
  ServerAPI::Ask(command, std::move(request), std::move(callBack));
}

void ServerAPI::Ask(int command, Json request, OnReply callBack) {
  if (!IsOpen(command)) return callBack({});
  if (!request.IsObject()) request = Json::Of({});
  if (command == Team) Debuger::Log("队伍接口操作:{}", request["tp"].Int());
  if (command == GuildCommand) Debuger::Log("战队信息操作:{}", request["tp"].Int());
  if (command == GuildCommand && !request.Has("gid")) request.Set("gid", GameCache::MyGuild->ID);
  if (!callBack && !IsNotice(command, request["tp"].Int())) callBack = [](const Reply&) {};
  if (command != DtsRoom) return SocketLogic::Send(command, request, std::move(callBack));
  // The bag comes with the reply.
  SocketLogic::Send(command, request, {*SocketLogic::Instance.Get(), [callBack](const Reply& reply) {
                                         TakeBag(reply.json);
                                         callBack(reply);
                                       }});
}

void ServerAPI::UserOP(Json request, OnReply callBack) { Ask(13, std::move(request), std::move(callBack)); }
void ServerAPI::RewardOpAll(Json request, OnReply callBack) { Ask(15, std::move(request), std::move(callBack)); }
void ServerAPI::RankOp(Json request, OnReply callBack) { Ask(16, std::move(request), std::move(callBack)); }
void ServerAPI::ChatOp(Json request, OnReply callBack) { Ask(23, std::move(request), std::move(callBack)); }
void ServerAPI::TeamOP(Json request, OnReply callBack) { Ask(29, std::move(request), std::move(callBack)); }
void ServerAPI::DtsRoomOP(Json request, OnReply callBack) { Ask(34, std::move(request), std::move(callBack)); }
void ServerAPI::FriendOP(Json request, OnReply callBack) { Ask(53, std::move(request), std::move(callBack)); }
void ServerAPI::GuildOp(Json request, OnReply callBack) { Ask(61, std::move(request), std::move(callBack)); }

void ServerAPI::RoomCmdOpr(int tp, Json request, OnReply callBack) {
  if (!request.IsObject()) request = Json::Of({});
  request.Set("tp", tp);
  if (tp != CmdRoom::Settlement && request["grid"].Int() < 0) return;  // no such room
  Debuger::Log("房间信息操作 RoomCmdOpr : {}", tp);
  SocketLogic::Send(Room, request, std::move(callBack));
}

void ServerAPI::JoinPasswordGameRoom(RoomMatchType type, int grid, const std::string& roomPassword, int inviteid,
                                     OnReply callBack) {
  RoomCmdOpr(CmdRoom::JoinGameRoom,
             Json::Of({{"grid", grid}, {"rt", static_cast<int>(type)}, {"pw", roomPassword}, {"inviteid", inviteid}}),
             std::move(callBack));
}

void ServerAPI::LeaveGameRoom(OnReply callBack) {
  if (GameCache::RoomInfo->grid > 0) return RoomCmdOpr(CmdRoom::LeaveGameRoom, {}, std::move(callBack));
  callBack({Outcome::Done, Json::Of({})});
}

void ServerAPI::CheckCreatType() {
  Json request = Json::Of({});
  ChosenForRoom(request);
  RoomCmdOpr(CmdRoom::ChangeRoomInfo, std::move(request), [](const Reply&) {});
}

void ServerAPI::ChangeRobotController(bool isPause) {
  RoomCmdOpr(CmdRoom::ChangeRobotController, Json::Of({{"ps", isPause}}), [](const Reply&) {});
}

void ServerAPI::DtsRoomOPSign(bool isFly, float x, float z, OnReply callBack) {
  const bool clear = x <= -10000 && z <= -10000;
  const int tp =
      isFly ? (clear ? CmdRoom::untagMap : CmdRoom::tagMap) : (clear ? CmdRoom::untagFightMap : CmdRoom::tagFightMap);
  RoomCmdOpr(tp, Json::Of({{"pw", FloatText(x) + "," + FloatText(z)}}), std::move(callBack));
}

void ServerAPI::DtsRoomOPCancelSign(bool isFly, OnReply callBack) {
  DtsRoomOPSign(isFly, -10000, -10000, std::move(callBack));
}

void ServerAPI::TeamOPChangeRang(int, const std::string&, OnReply callBack) { callBack({Outcome::Done, Json::Of({})}); }

void ServerAPI::TeamOPGetTeamList(OnReply callBack) { callBack({Outcome::Done, Json::Of({})}); }

void ServerAPI::GiftOPDraw(int tp, int itemId, int num, OnReply callBack) {
  Ask(Gift, Json::Of({{"tp", tp}, {"num", num}, {"id", itemId}}), std::move(callBack));
}

void ServerAPI::NewYearActivityOP(int tp, Json request, OnReply callBack) {
  request.Set("tp", tp);
  request.Set("tid", NewYear);
  Ask(NewYear, std::move(request), std::move(callBack));
}

void ServerAPI::SendPos(const Vec3& place) {
  SocketLogic::Send(Position, Json::Of({{"tp", 1}, {"xyz", Format("{:F2},{:F2},{:F2}", place.x, place.y, place.z)}}));
}

void ServerAPI::JHOp(const std::string& message) {
  constexpr int Gesture = 11;
  SocketLogic::Send(Chat, Json::Of({{"tp", Gesture}, {"msg", message}}));
}

void ServerAPI::FriendOPAddFriend(int roleId, OnReply callBack) {
  if (roleId < 0) return Msg::ShowMsgErr("对方好友已满");  // robots have friends enough
  if (roleId == Role::OwnId()) return Msg::ShowMsgErr("不能对自己进行添加操作");
  FriendOP(Json::Of({{"tp", 1}, {"id", roleId}}), std::move(callBack));
}

void ServerAPI::FriendOPToBlack(int roleId, OnReply callBack) {
  if (roleId == Role::OwnId()) return Msg::ShowMsgErr("不能对自己进行屏蔽操作");
  FriendOP(Json::Of({{"tp", 3}, {"id", roleId}}), std::move(callBack));
}

void ServerAPI::SendGuideStep(GuideStep step) {
  Debuger::Log("SendGuideStep:{}", EnumName(step));
  FightLinkUtil::Send("GuideStep", Json::Of({{"gstep", std::to_string(static_cast<int>(step))}}), {});
}

// At most once a minute; who asks earlier hears nothing.
void ServerAPI::GetPingTime(const Tracked& owner, std::function<void(int)> callBack) {
  constexpr double Pause = 60;
  constexpr int Failed = 999;
  static double pingJiange = 0;
  if (Time::Now() - pingJiange < Pause) return;
  pingJiange = Time::Now();
  FightLinkUtil::Send("Ping", Json::Of({}), {owner, [callBack](const Reply& reply) {
                                               const double took = (Time::Now() - pingJiange) * 1000;
                                               callBack(reply ? static_cast<int>(took) : Failed);
                                             }});
}

void ServerAPI::ReadyWatchGame(int grid, OnReply callBack) {
  FightLinkUtil::Send("LookGameRoom", Json::Of({{"sc", ""}, {"ck", ""}, {"grid", grid}}), std::move(callBack));
}

void ServerAPI::RegeditGame(const std::string& name, const std::string& password, const std::string& mp,
                            const std::string& serverKey, OnReply callBack) {
  FightLinkUtil::Send("RegeditGame",
                      Json::Of({{"nm", name}, {"pw", password}, {"mp", mp}, {"sk", serverKey}, {"sc", ""}, {"ck", ""}}),
                      std::move(callBack));
}

void ServerAPI::FastRegeditGame(const std::string& serverKey, OnReply callBack) {
  FightLinkUtil::Send("FastRegeditGame", Json::Of({{"sk", serverKey}, {"sc", ""}, {"ck", ""}}), std::move(callBack));
}

void ServerAPI::LoginGame(const std::string& name, const std::string& password, OnReply callBack) {
  FightLinkUtil::Send("LoginGame", Json::Of({{"nm", name}, {"pw", password}, {"sc", ""}, {"ck", ""}}),
                      std::move(callBack));
}

void ServerAPI::FubenSettlement(int goldNum, int fubenId, int dieNum, int passTime, OnReply callBack) {
  FightLinkUtil::Send(
      "FubenSettlement",
      Json::Of({{"sc", ""}, {"ck", ""}, {"gn", goldNum}, {"fbid", fubenId}, {"dn", dieNum}, {"pt", passTime}}),
      std::move(callBack));
}

void ServerAPI::SendDTSChangeMap(int mapID, Vec2 flyPoint, OnReply callBack) {
  FightLinkUtil::Send(
      "SendDTSChangeMap",
      Json::Of({{"sc", ""}, {"ck", ""}, {"dtsmid", mapID}, {"dtsflyx", flyPoint.x}, {"dtsflyy", flyPoint.y}}),
      std::move(callBack));
}
