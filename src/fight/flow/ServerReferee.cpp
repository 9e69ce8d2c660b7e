// What is to do for the link to the fight server.
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/log.h"
#include "fight/ServerEventListener.h"
#include "fight/flow/Referee.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"

Routine ServerReferee::Join() {
  constexpr int LoadingCompleted = 18;
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.IsDaLuanDouMode() || !room.IsAllRobot()) {
    ServerAPI::RoomCmdOpr(LoadingCompleted, {}, {*this, [this](const Reply& reply) {
                                                   if (!reply) After(*this, 1, GameCache::LeaveFight);
                                                 }});
    co_await Until([] { return GameCache::RoomInfo->state == RoomStatus::战斗; });
  }
  ServerEventListener::IsJoinFightServer = false;
  ServerEventListener::ConnectFightServer(room.IsRejoinFight);
  co_await Until([] { return ServerEventListener::IsJoinFightServer; });
}

// With the attacker's next frame.
void ServerReferee::Hit(PlayerControllerManager&, PlayerControllerManager&, const Blow&) {
  Pending("ServerReferee::Hit");
}

void ServerReferee::Tell(std::shared_ptr<InFightMessage>) { Pending("ServerReferee::Tell"); }

// Others drive the robots meanwhile.
void ServerReferee::Away(bool away) { ServerAPI::ChangeRobotController(away); }

void ServerReferee::Leave() { FightLinkUtil::Send("LeaveServer", Json::Of({}), {}); }
