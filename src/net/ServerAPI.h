// What the client can ask the servers for. Each request is one row: command, sub-operation, keys in their order. A row
// is called like a function, with the keys' values and then what to do with the reply:
//
//   ServerAPI::JoinGameRoom(12, {*this, [this](const Reply& reply) { if (reply) Enter(); }});
//
// One that a single window uses can stand in its .cpp, as a ServerRequest: a row here compiles a hundred files again.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "core/GameEnums.h"
#include "engine/base/json.h"
#include "engine/base/names.h"
#include "net/SocketLogic.h"

// "?key" is left out when its value is 0 or empty. The client fills in "=key" by itself.
using RequestKeys = std::array<std::string_view, 9>;
void AskServer(int command, int tp, const RequestKeys& keys, std::vector<Json> values, OnReply callBack);

template <class... Values>
struct ServerRequest {
  int command, tp;
  RequestKeys keys;
  void operator()(Values... values, OnReply callBack = {}) const {
    AskServer(command, tp, keys, {Json(std::move(values))...}, std::move(callBack));
  }
};
// The sub-operation comes first.
template <class... Values>
struct ServerRequests {
  int command;
  RequestKeys keys;
  void operator()(int tp, Values... values, OnReply callBack = {}) const {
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

class ServerAPI {
  using Text = std::string;
  template <class... Values>
  using One = ServerRequest<Values...>;
  template <class... Values>
  using Any = ServerRequests<Values...>;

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

  // Items
  static constexpr Any<int, int, int> ItemOp{4, {"itemId", "num", "index"}};
  static constexpr Any<Text, int> ItemOPXufei{4, {"ids", "index"}};  // renew, or give up; ids with "," between
  // Shops. `priceIndex`: 0 the left price, 1 the right one.
  static constexpr Any<int, int, int, int, int, int> ShopOp{7, {"stp", "sid", "index", "num", "day", "fid"}};
  static constexpr Any<int, int> ShopOpActivity{7, {"sid", "props"}};
  // Rooms
  static constexpr One<Text> SearchGameRoom{11, 1, {"?sc"}};
  static constexpr One<> CreateGameRoom{11, 2, {}};
  static constexpr One<int> JoinGameRoom{11, 3, {"grid"}};
  static void JoinPasswordGameRoom(RoomMatchType type, int grid, const Text& roomPassword, int inviteid,
                                   OnReply callBack = {});
  static constexpr One<> FastjoinGameRoom{11, 4, {}};
  static void LeaveGameRoom(OnReply callBack = {});  // done at once outside a room
  static constexpr One<int> ReadyBeginGame{11, 8, {"ready"}};
  // Style and map that were chosen before the room was there: whoever let the player choose adds them.
  static inline Event<Json&> ChosenForRoom;
  static void CheckCreatType();
  static void ChangeRobotController(bool isPause);
  // Marks on the battle-royale map: for the jump, or in the fight.
  static void DtsRoomOPSign(bool isFly, float x, float z, OnReply callBack = {});
  static void DtsRoomOPCancelSign(bool isFly, OnReply callBack = {});
  // Teams; `ttp` 1 alone, 2 with others
  static constexpr One<int, int> TeamOPCreatTeam{29, 1, {"ttp", "model", "=ms"}};
  static constexpr One<int, int, Text> TeamOPJoinTeam{29, 2, {"tid", "?inviteid", "?pw", "=ms"}};
  static constexpr One<int> TeamOPLeaveTeam{29, 3, {"tid"}};
  static constexpr One<int> TeamOPMatchingStart{29, 4, {"tid"}};
  static constexpr One<int> TeamOPMatchingStop{29, 5, {"tid"}};
  static constexpr One<int, int> TeamOPSetReafy{29, 6, {"tid", "ir"}};
  static constexpr One<int> TeamOPInvite{29, 7, {"iid"}};
  // Done at once: the server isn't asked.
  static void TeamOPChangeRang(int rang, const Text& address, OnReply callBack = {});
  static void TeamOPGetTeamList(OnReply callBack = {});
  static constexpr One<> TeamOPFastJoin{29, 14, {"=ms"}};
  static constexpr One<int> TeamOPKickPlayer{29, 15, {"koid"}};
  static constexpr One<int, Text, Text> TeamOPEditeTeamInfo{29, 16, {"?model", "?roomName", "?pw"}};
  static constexpr One<> TeamOPCheck{29, 18, {}};
  // Battle royale
  static constexpr One<int, int> DtsRoomOPUseItem{34, 13, {"iid", "itemNum"}};
  static constexpr One<int, bool, Text, int> DtsRoomOPFightResult{34, 16, {"stp", "isWatch", "?info", "?rank"}};
  // The walkable lobby; neither is answered
  static void SendPos(const Vec3& place);
  static void JHOp(const Text& message);  // a gesture: "item:role", with ",role" who joins in
  // Codes, draws, adverts
  static constexpr Any<Text, int> GiftOP{31, {"code", "num"}};
  static void GiftOPDraw(int tp, int itemId, int num, OnReply callBack = {});
  static constexpr Any<> GiftOPShare{31, {}};
  // Rewards and rankings
  static constexpr Any<int> RewardOP{15, {"id"}};
  static constexpr Any<int> GetFinalRank{15, {"rtp"}};
  static constexpr Any<> GuildRank{16, {}};
  static constexpr Any<int> CommonRank{16, {"stp"}};
  static constexpr One<> CampMatchRank{16, 6, {}};
  // Friends
  static void FriendOPAddFriend(int roleId, OnReply callBack = {});
  static void FriendOPToBlack(int roleId, OnReply callBack = {});
  static constexpr One<int> FriendOPDeleteFriend{53, 2, {"id"}};
  static constexpr One<> FriendOPGetFriendList{53, 4, {}};
  static constexpr One<int, Text> FriendOPGetFriendInfo{53, 5, {"stp", "sname"}};
  static constexpr One<> FriendOPGetMsgList{53, 6, {}};
  static constexpr One<> FriendOPGetOnLineFriendList{53, 7, {}};
  static constexpr One<int> FriendOPRefuseInvite{53, 8, {"inviteid"}};
  static constexpr One<int, int> FriendOPAgree{53, 9, {"id", "logid"}};
  static constexpr One<int, int> FriendOPRefuse{53, 10, {"id", "logid"}};
  static constexpr One<int> FriendOPDelete{53, 11, {"logid"}};
  // Guilds; requests that name none are about the player's own
  static constexpr One<> GuildOpGetGuildList{61, 1, {}};
  static constexpr One<Text> GuildOpGetSearchGuildList{61, 2, {"nm"}};
  static constexpr One<int> GuildOpGetJoinGuild{61, 3, {"gid"}};
  static constexpr One<int> GuildOpGetGuildInfo{61, 4, {"gid"}};
  static constexpr One<int> GuildOpFastJoinGuild{61, 5, {"gid"}};
  static constexpr One<Text, Text, int, Text> GuildOpCreateGuild{61, 6, {"nm", "icon", "auto", "bulletin"}};
  static constexpr One<Text> GuildOpEditAd{61, 7, {"bulletin"}};
  static constexpr One<int> GuildOpChangeAuto{61, 8, {"auto"}};
  static constexpr One<int> GuildOpApplyOk{61, 9, {"rid"}};
  static constexpr One<int> GuildOpApplyRefuse{61, 10, {"rid"}};
  static constexpr One<int, int> GuildOpSetOplevel{61, 11, {"rid", "grade"}};
  static constexpr One<int> GuildOpSetOpBanZhu{61, 12, {"rid"}};
  static constexpr One<int> GuildOpKickMember{61, 13, {"rid"}};
  static constexpr One<> GuildOpCloseGuild{61, 14, {}};
  static constexpr One<> GuildOpLeaveGuild{61, 15, {}};
  static constexpr One<> GuildOpGetApplyList{61, 16, {}};
  static constexpr One<> GuildOpGetMsg{61, 17, {}};
  static constexpr One<Text> GuildOpChangeName{61, 18, {"nm"}};
  static constexpr One<> GuildOpOnLineMember{61, 19, {}};
  static constexpr One<> GuildOpRankList{61, 20, {}};
  static constexpr One<> GuildOpOnLineInvite{61, 21, {}};
  // Mail
  static constexpr Any<int> MailOp{17, {"id"}};
  // Events
  static constexpr Any<int, int> ActivityOP{27, {"tid", "cid"}};
  static constexpr Any<int> ActivityOPIndex{27, {"index"}};
  static constexpr Any<int> ActivityOPLevel{27, {"ltid"}};
  static constexpr Any<int, bool> ActivityOPTrinket{27, {"rid", "isFree"}};
  static constexpr Any<int, int, int> CampMatchOP{27, {"btp", "bid", "vm"}};
  // New Year; a missing text is null
  static void NewYearActivityOP(int tp, Json request, OnReply callBack = {});
  static constexpr Any<int, int, Json> NYFOP{35, {"=tid", "cid", "fNum", "itid"}};
  static constexpr Any<int> DTGOP{35, {"=tid", "cid"}};
  static constexpr Any<int> YSQOP{35, {"=tid", "cid"}};
  static constexpr Any<int, int, Json, int, int, int> QHBOP{35,
                                                            {"=tid", "cid", "bagId", "ct", "rnum", "copies", "rType"}};
  // Reports of fights; both scores and the own line are texts
  static constexpr Any<int, Text, Text, int, int, Text> FightOp{
      14, {"=model", "grid", "cnt1", "cnt2", "mvpid", "pkill", "=mapid", "info"}};
  static constexpr One<> UserLogout{8, 0, {}};

  // Over the fight server's link
  static void SendGuideStep(GuideStep step);
  static void GetPingTime(const Tracked& owner, std::function<void(int milliseconds)> callBack);
  static void ReadyWatchGame(int grid, OnReply callBack = {});
  static void RegeditGame(const Text& name, const Text& password, const Text& mp, const Text& serverKey,
                          OnReply callBack = {});
  static void FastRegeditGame(const Text& serverKey, OnReply callBack = {});
  static void LoginGame(const Text& name, const Text& password, OnReply callBack = {});
  static void FubenSettlement(int goldNum, int fubenId, int dieNum, int passTime, OnReply callBack = {});
  static void SendDTSChangeMap(int mapID, Vec2 flyPoint, OnReply callBack = {});
};
