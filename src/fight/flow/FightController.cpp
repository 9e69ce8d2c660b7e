#include "fight/flow/FightController.h"

#include "core/AudioManager.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "core/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/base/json.h"
#include "fight/ServerEventListener.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightingUI.h"
#include "net/ServerAPI.h"
#include "startup/LiveForEver.h"
#include "startup/Loading.h"
#include "ui/CountdownUI.h"

static const RegisterComponent<FightController> registered;

void FightController::OnCreated() {
  Instance = this;
  InitFuhuodian();
  if (TowerList) TowerList->SetActive(GameCache::RoomInfo->MFightStyle() == FightStyle::推塔);
}

void FightController::InitFuhuodian() {
  for (int seat = 1; seat <= 8; ++seat)
    if (const auto pad = SceneObject::FindActive(Format("Start{}", seat))) pads[seat] = pad;
  for (int team = 0; team <= 1; ++team)
    if (const auto centre = SceneObject::FindActive(Format("Center{}", team))) centres[team] = centre;
  const bool brawl = GameCache::RoomInfo->IsDaLuanDouMode();
  if (PTfuhuodian) PTfuhuodian->SetActive(!brawl);
  if (DLDfuhuodian) DLDfuhuodian->SetActive(brawl);
}

static Ref<SceneObject> PlaceOf(const std::map<int, Ref<SceneObject>>& places, int number, const char* missing) {
  const auto found = places.find(number);
  if (found != places.end()) return found->second;
  Debuger::LogError("{}{}", missing, number);
  return nullptr;
}
Ref<SceneObject> FightController::getPTFuhuodian(int seat) {
  return Instance ? PlaceOf(Instance->pads, seat, "找不到复活点") : nullptr;
}
Ref<SceneObject> FightController::getPTFuhuodianCenter(int team) {
  return Instance ? PlaceOf(Instance->centres, team, "找不到center复活点") : nullptr;
}

void FightController::OnStarted() {
  GameDelegateMgr::RegRoomChange(*this, [this](const Json& data) { RoomChange(data); });
  GameDelegateMgr::RegSettlementCallBack(*this, SettlementCallBack);
  Run(Begin());
}

Routine FightController::Begin() {
  for (const int sound : {60031, 60048, 60036}) AudioManager::PreLoadAudioSource(sound);
  ScenesManager::EnterSceneInit();
  co_await Until([] { return ScenesManager::IsBakeMeshOK; });
  FightingUI::Show();
  co_await Until([] { return static_cast<bool>(FightBaseUI::BInstance); });
  RoomInfo& room = *GameCache::RoomInfo;
  if (room.IsDaLuanDouMode() || (room.RoomUserList.size() >= 2 && !GameCache::IsAllRobot())) {
    constexpr int LoadingCompleted = 18;
    co_await Seconds(5);  // others load slower
    ServerAPI::RoomCmdOpr(LoadingCompleted, {}, [](const Reply& reply) {
      if (!reply) StartRoutine(*Fight::Now(), LeaveSoon());
    });
    co_await Until([] { return GameCache::RoomInfo->state == RoomStatus::战斗; });
  } else {
    room.state = RoomStatus::战斗;
  }
  if (ScenesManager::SGameStaue() == GameStatue::结束)
    Loading::Finish();
  else
    ScenesManager::EnterScene();
}

Routine FightController::LeaveSoon() {
  co_await Seconds(1);
  GameCache::LeaveFight();
}

// Without a fight server the client keeps the time, fifty ticks a second.
void FightController::OnFixedStep() {
  if (!ScenesManager::IsRunning() || GameCache::RoomInfo->IsNeedConnectToFightServer()) return;
  int16_t& clock = LiveForEver::Instance->serverMSGClock;
  clock = clock >= 32766 ? 0 : static_cast<int16_t>(clock + 1);
}

void FightController::RoomChange(const Json& data) {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (!data.Has("tp") && room.grid < 1 && room.MFightStyle() != FightStyle::新手引导) GameCache::LeaveFight();
}

void FightController::SettlementCallBack(const Json& data) {
  if (CountdownUI::Instance) CountdownUI::Instance->Close();
  ServerEventListener::ShowFightResult(data);
}
