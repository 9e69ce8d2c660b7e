// The end of a fight as its director sees it. Without a fight server this client reports how it ended; the logic server
// answers with the settlement.
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/Fight.h"
#include "fight/settlement/FightResult12.h"
#include "net/ServerAPI.h"
#include "startup/LiveForEver.h"

namespace {

// The best one of those who won; on a tie, of the right side. In a brawl, who beat the most.
const RoomUserInfo* ChooseMVP(const RoomInfo& room) {
  const bool brawl = room.IsDaLuanDouMode();
  const int winners = room.LeftScore > room.RightScore;
  const RoomUserInfo* mvp = nullptr;
  std::pair<int, float> best;
  for (const RoomInfo::Seat& seat : room.RoomUserList) {
    if (!seat->PlayerInfo || (!brawl && seat->Loc() % 2 != winners)) continue;
    const std::pair figures(brawl ? seat->PlayerInfo->PKill : 0, seat->PlayerInfo->PKDI());
    if (mvp && figures <= best) continue;
    mvp = seat.get();
    best = figures;
  }
  if (mvp) Debuger::Log("=====mvpname:{}mvpid:{}maxKDI:{}", mvp->name, mvp->gid, best.second);
  return mvp;
}

// Id, kills, score, deaths, won, 1, rank by kills among all and on the own side, streaks of nine
std::string OwnResult(const RoomInfo& room, const PlayerInfo& own, const RoomUserInfo& seat) {
  int rank = 1, sideRank = 1;
  for (const RoomInfo::Seat& other : room.RoomUserList) {
    if (!other->PlayerInfo || other->PlayerInfo->PKill <= own.PKill) continue;
    ++rank;
    sideRank += other->Loc() % 2 == seat.Loc() % 2;
  }
  const bool won = room.IsDaLuanDouMode() ? room.MVPgid == seat.gid
                   : seat.Loc() % 2       ? room.LeftScore > room.RightScore
                                          : room.RightScore > room.LeftScore;
  return Format("{},{},{},{},{},1,{},{},{}", own.UserId, own.PKill, own.PScore, own.PDie, int{won}, rank, sideRank,
                seat.GodKillNumber);
}

}  // namespace

void DoPathManager::ToGameOverPath() {
  Direct(true);
  if (!GameOverPath || GameOverPath->points.empty()) return;
  Object().SetPosition(GameOverPath->points[0]);
  Object().SetRotation(LookRotation(GameOverPath->lookAt - Position()));
}

void DoPathManager::PlayGameOver() { Run(GameOverView()); }

Routine DoPathManager::GameOverView() {
  ToGameOverPath();
  co_await Fly(GameOverPath);
  Run(WaitForResult());
}

Routine DoPathManager::WaitForResult() {
  Fight::Now()->referee->Finish();
  LiveForEver::Root()->SetPosition(Vec3(0));
  Time::SetScale(1);
  Run(WaitToSendOnceResult());
  co_await Until([] { return !FightResult12::IsWaiting(); });
  if (FightResult12::Instance) FightResult12::Instance->ShowFinally();
}

// Also for a fight server that doesn't answer.
Routine DoPathManager::WaitToSendOnceResult() {
  co_await Seconds(5);
  SendResult();
}

void DoPathManager::SendResult() {
  constexpr int Fight = 1;
  RoomInfo& room = *GameCache::RoomInfo;
  const RoomInfo::Seat seat = room.GetSelfInfo();
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!room.IsDaLuanDouMode()) {
    if (!FightResult12::IsWaiting()) return;
    Run(WaitContentNullToExitGame());
  }
  if (!seat || !own) return;  // who only looks on has nothing to report
  const RoomUserInfo* const mvp = ChooseMVP(room);
  room.MVPgid = mvp ? mvp->gid : 0;
  const std::string info = OwnResult(room, *own->PlayerInfo, *seat);
  Debuger::Log("=====myInfo:{}cnt1:{}cnt2:{}", info, room.LeftScore, room.RightScore);
  ServerAPI::FightOp(Fight, room.grid, std::to_string(room.LeftScore), std::to_string(room.RightScore), room.MVPgid,
                     own->PlayerInfo->PKill, info, [](const Reply& reply) {
                       if (reply) Debuger::Log("结算成功！");
                     });
}

Routine DoPathManager::WaitContentNullToExitGame() {
  co_await Seconds(6);
  if (FightResult12::IsWaiting()) GameCache::LeaveFight();
}
