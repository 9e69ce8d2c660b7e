// What the client can ask the servers for. Each request is one row: its name, the types of its values, command,
// sub-operation, keys in their order. A row is called like a function, with the values and then what to do with the
// reply:
//
//   ServerAPI::JoinGameRoom(12, {*this, [this](const Reply& reply) { if (reply) Enter(); }});
//
// One that a single window uses can stand in its .cpp, as a ServerRequest: a row here compiles a hundred files again.
// Patch scripts find none but the rows.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "core/GameEnums.h"
#include "engine/base/json.h"
#include "engine/base/names.h"
#include "engine/script/hook.h"
#include "net/SocketLogic.h"

// "?key" is left out when its value is 0 or empty. The client fills in "=key" by itself.
using RequestKeys = std::array<std::string_view, 9>;
void AskServer(int command, int tp, const RequestKeys& keys, std::vector<Json> values, OnReply callBack);

// How patch scripts call and replace a request.
template <class... Parameters>
struct RequestHook {
  Hook* hook = nullptr;
  static constexpr const char* Types() { return HookTypes<void, void, Parameters...>(); }
  bool Runs(Parameters&... given) const {
    void* args[] = {&given...};
    return hook && hook->patch && hook->Run(nullptr, args);
  }
  static void Call(const auto& request, void** args) {
    [&]<size_t... i>(std::index_sequence<i...>) {
      request(std::move(*static_cast<Parameters*>(args[i]))...);
    }(std::index_sequence_for<Parameters...>());
  }
};

template <class... Values>
struct ServerRequest {
  int command, tp;
  RequestKeys keys;
  RequestHook<Values..., OnReply> hook = {};
  void operator()(Values... values, OnReply callBack = {}) const {
    if (hook.Runs(values..., callBack)) return;
    AskServer(command, tp, keys, {Json(std::move(values))...}, std::move(callBack));
  }
};
// The sub-operation comes first.
template <class... Values>
struct ServerRequests {
  int command;
  RequestKeys keys;
  RequestHook<int, Values..., OnReply> hook = {};
  void operator()(int tp, Values... values, OnReply callBack = {}) const {
    if (hook.Runs(tp, values..., callBack)) return;
    AskServer(command, tp, keys, {Json(std::move(values))...}, std::move(callBack));
  }
};

// Steps of the tutorials, as the server counts them.
ENUM(GuideStep, 开始操作引导 = 1, 操作引导开启攻击, 结束操作引导, 开始起名引导, 取完名字, 开启竞技引导,
     第一次引导加入战斗, 开启商城引导, 商城引导返回主城, 第二次引导战斗, 开启邮件, 邮件引导返回主城, 开启背包,
     结束背包进入主城, 结束背包后开始战斗, 开启军备, 结束具备后的返回主城, 结束军备后的开始战斗, 开启活动, 结束活动引导,
     开启好友, 结束好友, 开启语音轮盘, 结束语音轮盘引导, 开启BINGO, 结束BINGO, 开启战队引导, 结束战队引导, 开启成就引导,
     结束成就引导, 开启战阶引导, 结束战阶引导, 开启跳跃引导, 结束跳跃引导, 开启符文引导, 结束符文引导, 开启战阶2引导,
     结束战阶2引导)

// Rows with one sub-operation, and those whose callers name any.
#define ONE(name, types, ...) ROW(name, ServerRequest<LIST types>, __VA_ARGS__)
#define ANY(name, types, ...) ROW(name, ServerRequests<LIST types>, __VA_ARGS__)
#define LIST(...) __VA_ARGS__
#define ROW(name, Row, ...)                                                                    \
  static void Call##name(void*, void** args, HookTake*, void*) { name.hook.Call(name, args); } \
  [[gnu::used, gnu::section("hooks")]] static inline constinit Hook hookOf##name{              \
      nullptr, "ServerAPI." #name, Call##name, decltype(Row::hook)::Types(), false, false};    \
  static constexpr Row name{__VA_ARGS__, {&hookOf##name}};

// A template, so that all hooks are made once and in one place, whether a request is used or not.
template <class>
class ServerRows {
  using Text = std::string;

 public:
  // Items
  ANY(ItemOp, (int, int, int), 4, {"itemId", "num", "index"})
  ANY(ItemOPXufei, (Text, int), 4, {"ids", "index"})  // renew, or give up; ids with "," between
  // Shops. `priceIndex`: 0 the left price, 1 the right one.
  ANY(ShopOp, (int, int, int, int, int, int), 7, {"stp", "sid", "index", "num", "day", "fid"})
  ANY(ShopOpActivity, (int, int), 7, {"sid", "props"})
  // Rooms
  ONE(SearchGameRoom, (Text), 11, 1, {"?sc"})
  ONE(CreateGameRoom, (), 11, 2, {})
  ONE(JoinGameRoom, (int), 11, 3, {"grid"})
  ONE(FastjoinGameRoom, (), 11, 4, {})
  ONE(ReadyBeginGame, (int), 11, 8, {"ready"})
  // Teams; `ttp` 1 alone, 2 with others
  ONE(TeamOPCreatTeam, (int, int), 29, 1, {"ttp", "model", "=ms"})
  ONE(TeamOPJoinTeam, (int, int, Text), 29, 2, {"tid", "?inviteid", "?pw", "=ms"})
  ONE(TeamOPLeaveTeam, (int), 29, 3, {"tid"})
  ONE(TeamOPMatchingStart, (int), 29, 4, {"tid"})
  ONE(TeamOPMatchingStop, (int), 29, 5, {"tid"})
  ONE(TeamOPSetReafy, (int, int), 29, 6, {"tid", "ir"})
  ONE(TeamOPInvite, (int), 29, 7, {"iid"})
  ONE(TeamOPFastJoin, (), 29, 14, {"=ms"})
  ONE(TeamOPKickPlayer, (int), 29, 15, {"koid"})
  ONE(TeamOPEditeTeamInfo, (int, Text, Text), 29, 16, {"?model", "?roomName", "?pw"})
  ONE(TeamOPCheck, (), 29, 18, {})
  // Battle royale
  ONE(DtsRoomOPUseItem, (int, int), 34, 13, {"iid", "itemNum"})
  ONE(DtsRoomOPFightResult, (int, bool, Text, int), 34, 16, {"stp", "isWatch", "?info", "?rank"})
  // Codes, adverts
  ANY(GiftOP, (Text, int), 31, {"code", "num"})
  ANY(GiftOPShare, (), 31, {})
  // Rewards and rankings
  ANY(RewardOP, (int), 15, {"id"})
  ANY(GetFinalRank, (int), 15, {"rtp"})
  ANY(GuildRank, (), 16, {})
  ANY(CommonRank, (int), 16, {"stp"})
  ONE(CampMatchRank, (), 16, 6, {})
  // Friends
  ONE(FriendOPDeleteFriend, (int), 53, 2, {"id"})
  ONE(FriendOPGetFriendList, (), 53, 4, {})
  ONE(FriendOPGetFriendInfo, (int, Text), 53, 5, {"stp", "sname"})
  ONE(FriendOPGetMsgList, (), 53, 6, {})
  ONE(FriendOPGetOnLineFriendList, (), 53, 7, {})
  ONE(FriendOPRefuseInvite, (int), 53, 8, {"inviteid"})
  ONE(FriendOPAgree, (int, int), 53, 9, {"id", "logid"})
  ONE(FriendOPRefuse, (int, int), 53, 10, {"id", "logid"})
  ONE(FriendOPDelete, (int), 53, 11, {"logid"})
  // Guilds; requests that name none are about the player's own
  ONE(GuildOpGetGuildList, (), 61, 1, {})
  ONE(GuildOpGetSearchGuildList, (Text), 61, 2, {"nm"})
  ONE(GuildOpGetJoinGuild, (int), 61, 3, {"gid"})
  ONE(GuildOpGetGuildInfo, (int), 61, 4, {"gid"})
  ONE(GuildOpFastJoinGuild, (int), 61, 5, {"gid"})
  ONE(GuildOpCreateGuild, (Text, Text, int, Text), 61, 6, {"nm", "icon", "auto", "bulletin"})
  ONE(GuildOpEditAd, (Text), 61, 7, {"bulletin"})
  ONE(GuildOpChangeAuto, (int), 61, 8, {"auto"})
  ONE(GuildOpApplyOk, (int), 61, 9, {"rid"})
  ONE(GuildOpApplyRefuse, (int), 61, 10, {"rid"})
  ONE(GuildOpSetOplevel, (int, int), 61, 11, {"rid", "grade"})
  ONE(GuildOpSetOpBanZhu, (int), 61, 12, {"rid"})
  ONE(GuildOpKickMember, (int), 61, 13, {"rid"})
  ONE(GuildOpCloseGuild, (), 61, 14, {})
  ONE(GuildOpLeaveGuild, (), 61, 15, {})
  ONE(GuildOpGetApplyList, (), 61, 16, {})
  ONE(GuildOpGetMsg, (), 61, 17, {})
  ONE(GuildOpChangeName, (Text), 61, 18, {"nm"})
  ONE(GuildOpOnLineMember, (), 61, 19, {})
  ONE(GuildOpRankList, (), 61, 20, {})
  ONE(GuildOpOnLineInvite, (), 61, 21, {})
  // Mail
  ANY(MailOp, (int), 17, {"id"})
  // Events
  ANY(ActivityOP, (int, int), 27, {"tid", "cid"})
  ANY(ActivityOPIndex, (int), 27, {"index"})
  ANY(ActivityOPLevel, (int), 27, {"ltid"})
  ANY(ActivityOPTrinket, (int, bool), 27, {"rid", "isFree"})
  ANY(CampMatchOP, (int, int, int), 27, {"btp", "bid", "vm"})
  // New Year; a missing text is null
  ANY(NYFOP, (int, int, Json), 35, {"=tid", "cid", "fNum", "itid"})
  ANY(DTGOP, (int), 35, {"=tid", "cid"})
  ANY(YSQOP, (int), 35, {"=tid", "cid"})
  ANY(QHBOP, (int, int, Json, int, int, int), 35, {"=tid", "cid", "bagId", "ct", "rnum", "copies", "rType"})
  // Reports of fights; both scores and the own line are texts
  ANY(FightOp, (int, Text, Text, int, int, Text), 14,
      {"=model", "grid", "cnt1", "cnt2", "mvpid", "pkill", "=mapid", "info"})
  ONE(UserLogout, (), 8, 0, {})
};
extern template class ServerRows<void>;
#undef ONE
#undef ANY
#undef LIST
#undef ROW

class ServerAPI : public ServerRows<void> {
 public:
  // Families that are switched off refuse at once.
  static inline bool isOpenFriend = true, isOpenGuild = true, isOpenStep = true;

  // Requests whose keys the caller chooses; "tp" is one of them. The player waits for the answer also without a
  // callback, except in rooms and for what only tells the server something.
  static void UserOP(Json request, OnReply callBack = {});
  static void RewardOpAll(Json request, OnReply callBack = {});
  static void RankOp(Json request, OnReply callBack = {});
  static void ChatOp(Json request, OnReply callBack = {});
  static void TeamOP(Json request, OnReply callBack = {});
  static void DtsRoomOP(Json request, OnReply callBack = {});
  static void FriendOP(Json request, OnReply callBack = {});
  static void GuildOp(Json request, OnReply callBack = {});
  static void RoomCmdOpr(int tp, Json request = {}, OnReply callBack = {});
  static void Ask(int command, Json request, OnReply callBack);

  // Rooms
  static void JoinPasswordGameRoom(RoomMatchType type, int grid, const std::string& roomPassword, int inviteid,
                                   OnReply callBack = {});
  static void LeaveGameRoom(OnReply callBack = {});  // done at once outside a room
  // Style and map that were chosen before the room was there: whoever let the player choose adds them.
  static inline Event<Json&> ChosenForRoom;
  static void CheckCreatType();
  static void ChangeRobotController(bool isPause);
  // Marks on the battle-royale map: for the jump, or in the fight.
  static void DtsRoomOPSign(bool isFly, float x, float z, OnReply callBack = {});
  static void DtsRoomOPCancelSign(bool isFly, OnReply callBack = {});
  // Teams. Done at once: the server isn't asked.
  static void TeamOPChangeRang(int rang, const std::string& address, OnReply callBack = {});
  static void TeamOPGetTeamList(OnReply callBack = {});
  // The walkable lobby; neither is answered
  static void SendPos(const Vec3& place);
  static void JHOp(const std::string& message);  // a gesture: "item:role", with ",role" who joins in
  // Draws
  static void GiftOPDraw(int tp, int itemId, int num, OnReply callBack = {});
  // Friends
  static void FriendOPAddFriend(int roleId, OnReply callBack = {});
  static void FriendOPToBlack(int roleId, OnReply callBack = {});
  // New Year
  static void NewYearActivityOP(int tp, Json request, OnReply callBack = {});

  // Over the fight server's link
  static void SendGuideStep(GuideStep step);
  static void GetPingTime(const Tracked& owner, std::function<void(int milliseconds)> callBack);
  static void ReadyWatchGame(int grid, OnReply callBack = {});
  static void RegeditGame(const std::string& name, const std::string& password, const std::string& mp,
                          const std::string& serverKey, OnReply callBack = {});
  static void FastRegeditGame(const std::string& serverKey, OnReply callBack = {});
  static void LoginGame(const std::string& name, const std::string& password, OnReply callBack = {});
  static void FubenSettlement(int goldNum, int fubenId, int dieNum, int passTime, OnReply callBack = {});
  static void SendDTSChangeMap(int mapID, Vec2 flyPoint, OnReply callBack = {});
};
