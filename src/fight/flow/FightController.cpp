/*
 * Collects the numbered relive points of a map and picks a fighter's ink by the kind of fight.
 * OnCreated sets Instance and fills the maps of pads and centres; the static lookups read them
 * through it and give null while it is unset. OnStarted then hooks into two events: a change of
 * the room, which may take the player out of the fight, and the settlement, which stops the
 * countdown and goes on to the result.
 */
#include "fight/flow/FightController.h"

#include "core/Debuger.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/RoomInfo.h"
#include "engine/base/json.h"
#include "fight/link/ServerEventListener.h"
#include "ui/CountdownUI.h"

static const RegisterComponent<FightController> registered;

void FightController::OnCreated() {
  Instance = this;
  InitFuhuodian();
}

void FightController::InitFuhuodian() {
  // Only objects that are active at this moment are entered. Without an active Start5,
  // getPTFuhuodian(5) later logs an error and returns null.
  for (int seat = 1; seat <= 8; ++seat)
    if (const auto pad = SceneObject::FindActive(Format("Start{}", seat))) pads[seat] = pad;
  for (int team = 0; team <= 1; ++team)
    if (const auto centre = SceneObject::FindActive(Format("Center{}", team))) centres[team] = centre;
  const bool brawl = GameCache::RoomInfo->IsDaLuanDouMode();
  if (PTfuhuodian) PTfuhuodian->SetActive(!brawl);
  if (DLDfuhuodian) DLDfuhuodian->SetActive(brawl);
}

Colour FightController::GetSelfColor(const RoomUserInfo& rInfo) {
  const RoomInfo& room = *GameCache::RoomInfo;
  if (room.IsDaLuanDouMode()) return TeamColours::GetDLDQxColor(rInfo.Loc()).ToColor();
  if (room.MFightStyle() == FightStyle::大逃杀) return TeamColours::GetDTSQxColor(rInfo.teamColorIdx).ToColor();
  return rInfo.selfColor;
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
  GameDelegateMgr::RegSettlementCallBack(*this, MainFightController::StaticSettlementCallBack);
}

void FightController::RoomChange(const Json& data) {
  const RoomInfo& room = *GameCache::RoomInfo;
  // Any one of these keeps the player in: a "tp" entry, a grid of 1 or more, or the tutorial
  // style. A grid of 0 without "tp" takes him out.
  if (data.Has("tp") || room.grid >= 1 || room.MFightStyle() == FightStyle::新手引导) return;
  Debuger::Log("LeaveFight");
  GameCache::LeaveFight();
}

void MainFightController::StaticSettlementCallBack(const Json& data) {
  if (CountdownUI::Instance) CountdownUI::Instance->Stop();
  ServerEventListener::ShowFightResult(data);
}
