// The end of a fight as its director sees it. Without a fight server this client reports how it ended; the logic server
// answers with the settlement.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/Fight.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/settlement/FightResult12.h"
#include "net/ServerAPI.h"
#include "net/SocketLogic.h"

namespace {

// The best one of those who won; on a tie, of the right side. In a brawl, who beat the most, and fell less often.
const RoomUserInfo* ChooseMVP(const RoomInfo& room) {
  const bool brawl = room.IsDaLuanDouMode();
  const int winners = room.LeftScore > room.RightScore;
  const RoomUserInfo* mvp = nullptr;
  std::tuple<int, int, float> best;
  for (const RoomInfo::Seat& seat : room.RoomUserList) {
    if (!seat->PlayerInfo || (!brawl && seat->Loc() % 2 != winners)) continue;
    const PlayerInfo& info = *seat->PlayerInfo;
    const std::tuple figures(brawl ? info.PKill : 0, brawl ? -info.PDie : 0, info.PKDI());
    if (mvp && figures <= best) continue;
    mvp = seat.get();
    best = figures;
  }
  if (mvp) Debuger::Log("=====mvpname:{}mvpid:{}maxKDI:{}", mvp->name, mvp->gid, std::get<2>(best));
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
  co_await Until([] { return !FightResult12::IsWaiting(); });
  if (FightResult12::Instance) FightResult12::Instance->ShowFinally();
}

void DoPathManager::AskForResult(double after) { Run(WaitToSendOnceResult(after)); }

// Until it is there, or the server has nothing to say. It may have told it while the link was lost.
Routine DoPathManager::WaitToSendOnceResult(double after) {
  constexpr double Patience = 25, Pause = 2, OnItsWay = 6;  // seconds
  const auto isThere = [](double limit) {
    return Until([end = Time::Now() + limit] {
      return !FightBaseUI::BInstance || FightBaseUI::BInstance->HasResult() || Time::Now() >= end;
    });
  };
  co_await isThere(after);
  for (const double end = Time::Now() + Patience; Time::Now() < end;) {
    if (!FightBaseUI::BInstance || FightBaseUI::BInstance->HasResult()) co_return;
    const auto outcome = std::make_shared<std::optional<Outcome>>();
    SendResult({*this, [outcome](const Reply& reply) {
                  if (reply) Debuger::Log("结算成功！");
                  *outcome = reply.outcome;
                }});
    co_await Until([outcome] { return outcome->has_value(); });
    const bool heard = **outcome == Outcome::Done || **outcome == Outcome::Refused;
    co_await isThere(heard ? OnItsWay : Pause);
    if (heard && (!SocketLogic::Instance || SocketLogic::Instance->Connected())) break;
  }
  if (FightBaseUI::BInstance && !FightBaseUI::BInstance->HasResult()) GameCache::LeaveFight();
}

void DoPathManager::SendResult(OnReply callBack) {
  constexpr int Fight = 1;
  RoomInfo& room = *GameCache::RoomInfo;
  const RoomInfo::Seat seat = room.GetSelfInfo();
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  if (!SocketLogic::Instance) return callBack({Outcome::Done, {}});
  // Who only looks on has nothing to report, and asks.
  if (room.isWatchBattleStyle) return ServerAPI::FightOp(Fight, room.grid, "", "", 0, 0, "", std::move(callBack));
  if (!seat || !own) return callBack({Outcome::Done, {}});
  const RoomUserInfo* const mvp = ChooseMVP(room);
  room.MVPgid = mvp ? mvp->gid : 0;
  const std::string info = OwnResult(room, *own->PlayerInfo, *seat);
  Debuger::Log("=====myInfo:{}cnt1:{}cnt2:{}", info, room.LeftScore, room.RightScore);
  ServerAPI::FightOp(Fight, room.grid, std::to_string(room.LeftScore), std::to_string(room.RightScore), room.MVPgid,
                     own->PlayerInfo->PKill, info, std::move(callBack));
}
