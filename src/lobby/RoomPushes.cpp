// What the server tells of rooms, teams, and players who walk in the lobby.
#include "core/Debuger.h"
#include "core/EventHandlerManager.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/CmdRoom.h"
#include "data/DTSRoomInfo.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "data/TeamInfo.h"
#include "engine/ui/widgets.h"
#include "fight/link/ServerEventListener.h"
#include "lobby/RoomInfoUI.h"
#include "lobby/marry/FightMarryRoomUI.h"
#include "net/ServerAPI.h"
#include "ui/Msg.h"

void SocketLogic::StartFight(const Json& returnData) {
  // A push that comes during a fight must not connect a second time.
  if (MapAction::gGammeScenesStat == GammeScenesStat::战斗) return;
  if (RoomInfoUI::IsOpen()) RoomInfoUI::ShowMask();
  // Set even when no room screen is open, since the flag is static and needs no window.
  RoomInfoUI::IsStart = true;
  ServerEventListener::ConnectToFightServer(returnData);
  GameCache::TeamInfos->State = GameCache::TeamInfos->mstate = 0;
}

// What was chosen before the room was there.
Routine SocketLogic::WaitChangeType() {
  // Waiting in a routine lets RoomChange return at once.
  co_await Seconds(0.5);
  ServerAPI::CheckCreatType();
}

namespace {

// What each push does. Patches replace it by these names.
struct RoomChangeLogic {
  static void RoomChange(const Json& push);
};
struct TeamInfoChangeLogic {
  static void TeamInfoChange(const Json& push);
};
struct DTSRoomInfoChangeLogic {
  static void DTSRoomInfoChange(const Json& push);
};
struct PositionChangeLogic {
  static void PositionChange(const Json& push);
};

constexpr int JoinedRoom = 1, JoinedTeam = 2, Rejoined = 9, Fighting = 2;  // of a battle-royale room
constexpr int Disconnected = 11;                                           // of a team's member

void RoomChangeLogic::RoomChange(const Json& push) {
  RoomInfo& room = *GameCache::RoomInfo;
  // A push without "grid" falls back to the current number and so counts as the same room. In room
  // 5, a push with 7 cleans first, so that nothing of room 5 mixes with the new data; one without
  // a number is merged.
  if (const int grid = push["grid"].Int(room.grid); grid != room.grid) room.Clean();  // another room
  room.UpdateInfo(push);
  // Listeners read the cache, so they are called after UpdateInfo. RoomInfoUI, for one, ignores
  // the push itself and redraws from GameCache::RoomInfo.
  GameDelegateMgr::CallRoomChange(push);
  FightMarryRoomUI::RoomChange(push);
  if (room.tp == CmdRoom::StartFight) {
    // Has to be known before StartFight begins to connect.
    room.isWatchBattleStyle = push["watch"].Int() == 1;
    SocketLogic::StartFight(push);
  }
  if (room.tp == CmdRoom::CreateGameRoom) StartRoutine(*LiveForEver::Instance, SocketLogic::WaitChangeType());
}

void TeamInfoChangeLogic::TeamInfoChange(const Json& push) {
  // The name is looked up and copied before RefresData, after which the member may be gone from
  // the list.
  if (push["tp"].Int() == Disconnected)
    if (const TeamItemData* const member = GameCache::TeamInfos->Find(push["gid"].Int())) {
      const std::string name = Plain(member->baseinfo.name);
      Msg::ShowMsgColor("玩家" + name + "已经掉线", {{"玩家", 1}, {name, 4}, {"已经掉线", 1}});
    }
  GameCache::TeamInfos->RefresData(push);
  GameDelegateMgr::CallTeamInfoChange();
}

void DTSRoomInfoChangeLogic::DTSRoomInfoChange(const Json& push) {
  DTSRoomInfo& dts = *GameCache::DTSRoomInfos;
  dts.RefreshData(push);
  GameDelegateMgr::CallDTSRoomInfoChange();
  const int tp = push["tp"].Int();
  // Other pushes end here, with the data refreshed and the listeners told. To go on, a push needs
  // both a server's address and one of the three ways of joining.
  if (!push.Has("serverIpPort") || (tp != JoinedRoom && tp != JoinedTeam && tp != Rejoined)) return;
  Debuger::LogError("大逃杀加入战斗服！");
  // DTSstate is already the one from this push, as RefreshData ran above. A player who comes back
  // too late gives up the old fight and its data instead of connecting.
  if (tp == Rejoined && dts.DTSstate == Fighting) {
    GameCache::LeaveFight();
    dts.Clean();
    return Msg::ShowMsgErr("此房间已经开始战斗,无法加入安全岛！");
  }
  RoomInfo& room = *GameCache::RoomInfo;
  // The room takes on its battle-royale state before the connection starts, and also when the
  // player already stands on the island and no connection is made.
  room.state = RoomStatus::匹配成功进入房间;
  room.SetMFightStyle(FightStyle::大逃杀);
  room.MRoomMatchType = RoomMatchType::大逃杀;
  if (!MapAction::IsOnSafeIsland()) SocketLogic::StartFight(push);  // else he is there
  if (tp == Rejoined) Debuger::LogError("重连成功！");
}

void PositionChangeLogic::PositionChange(const Json& push) {
  constexpr int Walks = 1;
  if (push["tp"].Int() != Walks) return;
  // A push without "xyz" still raises the event, with the place at zero.
  Vec3 place{0};
  if (push.Has("xyz")) {
    // The parts are views into this string, so it must be a named variable that outlives them.
    const std::string text = push["xyz"].String();
    const std::vector<std::string_view> parts = Split(text, ",");
    for (int i = 0; i < 3; ++i) {
      const auto number =
          static_cast<size_t>(i) < parts.size() ? ParseFloat(parts[static_cast<size_t>(i)]) : std::nullopt;
      // One missing or unreadable number drops the whole push: "1,2" raises nothing, while a
      // fourth part in "1,2,3,4" is ignored.
      if (!number) return;
      place[i] = static_cast<float>(*number);
    }
  }
  EventHandlerManager::RaisePositionChange(push["id"].Int(), place);
}

// Nothing refers to these objects later; constructing them ties a push's number to its handler, so
// that 30 leads to TeamInfoChange.
const SocketLogic::OnPush room(12, RoomChangeLogic::RoomChange, "房间信息变化"),
    team(30, TeamInfoChangeLogic::TeamInfoChange, "队伍信息变化"),
    dts(33, DTSRoomInfoChangeLogic::DTSRoomInfoChange, "----大逃杀房间信息变化----"),
    position(66, PositionChangeLogic::PositionChange);

}  // namespace
