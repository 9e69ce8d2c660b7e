/*
 * Runs one fight from the loading screen to its end as a single routine, which belongs to the one
 * Fight held in `running`. The routine loads the fighters, waits for the scene and its controls,
 * joins through the referee, shows the intro if there is one, and then advances the clock each
 * frame. Other code changes `state` to end the running phase, and End destroys the object and the
 * routine with it. The room has to be set up before Begin, which reads its rules.
 */
#include "fight/flow/Fight.h"

#include "core/MapAction.h"
#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/scene/engine.h"
#include "engine/ui/pointer.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/FightController.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/hud/WatchFightUI.h"
#include "ui/Loading.h"
#include "ui/Screens.h"

static std::unique_ptr<Fight> running;
static const InPhase stop(Phase::Stop, [] { running.reset(); });  // who quits doesn't end it first

// Newcomers fight for a minute.
static float LengthOf(const RoomInfo& room) {
  const bool isFirst = room.MRoomMatchType == RoomMatchType::新手赛 || room.MRoomMatchType == RoomMatchType::第一场战斗;
  const float seconds = room.Rules().seconds;
  // A newcomer's fight of 180 s is cut to 60, but an endless one stays endless, and one with fixed
  // weapons keeps its length.
  return isFirst && seconds != FightRules::Endless && room.MFightStyle() != FightStyle::固定武器 ? 60 : seconds;
}

Fight::Fight(const RoomInfo& room) : referee(Referee::Make(room)), FightTime(LengthOf(room)) {}

Ref<Fight> Fight::Now() { return running.get(); }

// Where the clock counts up, running out of time never ends the fight.
bool Fight::isGameTimeOver() const { return downTime() <= 0 && !GameCache::RoomInfo->Rules().countsUp; }

void Fight::EndIn(float seconds) {
  if (running) running->SetLeft(seconds);
}

void Fight::Begin() {
  End();
  // Stored before the routine starts, so that Now() already gives this fight to whatever the
  // routine calls.
  running.reset(new Fight(*GameCache::RoomInfo));
  Pointers::SetManyFingers(true);
  FightController::Instance = nullptr;  // that of the scene before doesn't count
  StartRoutine(*running, running->Run());
}

void Fight::End() {
  if (!running) return;
  // From here on Now() is empty, so nothing called by the clearing below can reach the old fight.
  running.reset();
  GameCache::RoomInfo->IsRejoinFight = false;
  GameCache::ClearFightCacheData();
  RPCPlayerManager::ReliveCountGroup0 = RPCPlayerManager::ReliveCountGroup1 = 0;
  Pointers::SetManyFingers(false);
  Time::SetScale(1);  // it may end in slow motion
}

// SetLeft moves the end and not the clock: 30 s left at clock 100 makes `FightTime` 130, and this
// gives 30.
float Fight::downTime() const { return FightTime - ServerMSGClockTime; }

Routine Fight::Run() {
  const RoomInfo& room = *GameCache::RoomInfo;
  // Behind the loading screen, which stays long enough to read who fights.
  constexpr double ForReading = 5;
  constexpr double ForNews = 3;  // who comes back hears first what he has missed
  ScenesManager::ReSetRoomInfo();
  co_await ScenesManager::CreateAllPlayer();
  // Begin has emptied the instance, so this waits for the one of the new scene.
  co_await Until([] { return static_cast<bool>(FightController::Instance); });
  ScenesManager::EnterSceneInit();
  const bool isRoyale = room.MFightStyle() == FightStyle::大逃杀;
  if (isRoyale)
    Screens::Open("DTSFightingUI");
  else
    room.isWatchBattleStyle ? WatchFightUI::Show() : FightingUI::Show();
  co_await Until([] { return static_cast<bool>(FightBaseUI::BInstance); });
  ScenesManager::SetBaseSkyCollider();
  ScenesManager::NomoraPosPlayer();
  if (!isRoyale && !room.isWatchBattleStyle) co_await Seconds(ForReading);
  co_await referee->Join();
  if (state == GameStaue::结束) co_return Loading::Finish();  // over before he was in

  const bool hasIntro = room.Rules().start != FightRules::Start::AtOnce && !room.IsRejoinFight &&
                        !room.isWatchBattleStyle && !MapAction::IsOnSafeIsland();
  // With an intro, Play does this itself after showing the teams.
  if (!hasIntro) ScenesManager::InitCameraFlow();
  if (room.IsRejoinFight) co_await Seconds(ForNews);
  co_await ScenesManager::EnterScene();
  if (hasIntro) co_await DoPathManager::Instance->Play();
  ScenesManager::StartFight();
  for (; state == GameStaue::运行; co_await NextFrame()) {
    // A lesson stops only the clock; the referee is still called each frame.
    if (!isInGuiderTime) ServerMSGClockTime += Time::Delta();
    referee->EachFrame();
  }
  // Has no end of its own: it stops when End destroys the fight.
  for (;; co_await NextFrame()) referee->AfterEnd();
}
