#include "modes/CenterTowerManager.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/clock.h"
#include "engine/physics/colliders.h"
#include "engine/scene/tween.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "modes/MonsterWeapon.h"
#include "modes/TowerListManager.h"

static const RegisterComponent<CenterTowerManager> registered;

namespace {
constexpr float LongestSeat = 15;                     // seconds
constexpr float ShareOfTower = 0.5f, ShareOfCore = 0.25f;  // that a shot takes
constexpr int Boom = 60009;
}  // namespace

bool CenterTowerManager::MayBoard(int seat) const {
  return !sitUserLoc && TowerListManager::Instance && TowerListManager::Instance->CoreOf(seat % 2).MyHomeEnergyEnough();
}

void CenterTowerManager::Begin() {
  fullPrompt->SetActive(false);
  Attack_hints->SetActive(false);
}

void CenterTowerManager::EachFrame() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  fullPrompt->SetActive(own && MayBoard(own->PlayerInfo->ORoomUserInfo->Loc()));
  if (!sitUserLoc) return;
  sits += Time::Delta();
  if (!rider || rider->PlayerInfo->Hp->IsDie() || sits > LongestSeat) GetDown();
}

void CenterTowerManager::Board(int seat) {
  CenterTowerManager& cannon = *Instance;
  const RoomInfo::Seat user = GameCache::RoomInfo->GetRoomUserByLoc(seat, true);
  const Ref<PlayerControllerManager> fighter = user ? GameCache::GetPlayerPCM(user->gid) : nullptr;
  if (!fighter || !cannon.MayBoard(seat)) return;
  cannon.sitUserLoc = seat;
  cannon.rider = fighter;
  cannon.sits = 0;
  if (fighter->PlayerInfo->Form() == SelfMode::墨鱼) fighter->rpcPlayerManager->ChangeToHuman(false);
  fighter->PlayerInfo->locks.Add(cannon);
  fighter->Object().SetParent(cannon.Seat, Keep::Local);
  fighter->Object().SetLocalPosition(Vec3(0));
  fighter->Object().SetLocalRotation(Quat(1, 0, 0, 0));
  Aim(seat);
}

void CenterTowerManager::Aim(int seat, int step) {
  CenterTowerManager& cannon = *Instance;
  if (cannon.sitUserLoc != seat) return;
  const TowerListManager& towers = *TowerListManager::Instance;
  const Ref<Tower> target = towers.Next(1 - seat % 2, towers.At(cannon.turnToMonsterLoc), step);
  cannon.turnToMonsterLoc = target->myHomeLoc;
  cannon.TowerRotate(target);
}

void CenterTowerManager::TowerRotate(const Ref<Tower>& target) {
  constexpr float Above = 5;
  const Vec3 place = target->Position();
  Attack_hints->SetPosition(place + Up * Above);
  Attack_hints->SetActive(true);
  Tween::LookAt(rotateTransform, {place.x, rotateTransform->Position().y, place.z}, 0.5f);
  if (rider && rider->PlayerInfo->IsMain() && CameraFlowFighting::Instance)
    CameraFlowFighting::Instance->SetCameraLookAtTarget(place + Up * 2.0f);
}

// The energy of the whole side goes into one shot.
void CenterTowerManager::Fire(int seat) {
  CenterTowerManager& cannon = *Instance;
  const TowerListManager& towers = *TowerListManager::Instance;
  const Ref<Tower> target = towers.At(cannon.turnToMonsterLoc);
  if (cannon.sitUserLoc != seat || !target) return;
  towers.CoreOf(seat % 2).Energy = 0;
  const RoomInfo& room = *GameCache::RoomInfo;
  const float flight =
      MonsterWeapon::Fire(cannon, cannon.Data.GunDataID,
                          {.from = cannon.Gun->Position(),
                           .to = target->Position() + Up * 2.0f,
                           .colour = seat % 2 ? room.LeftColor : room.RightColor});
  AudioManager::PlayAudio(Boom);
  if (cannon.rider) target->BeHitWithBasicInfo(*cannon.rider->PlayerInfo);
  const bool isCore = dynamic_cast<const BaseCore*>(target.Get());
  target->After(flight, [target, isCore] { target->Strike(isCore ? ShareOfCore : ShareOfTower); });
  cannon.After(1, [cannon = Ref<CenterTowerManager>(&cannon)] {
    if (cannon) cannon->GetDown();
  });
}

void CenterTowerManager::GetDown() {
  if (!std::exchange(sitUserLoc, 0)) return;
  Attack_hints->SetActive(false);
  const Ref<PlayerControllerManager> who = std::exchange(rider, nullptr);
  if (!who) return;
  who->PlayerInfo->locks.Remove(*this);
  who->Object().SetParent(nullptr);
  const Vec3 ahead = Seat->ForwardAxis();
  who->Object().SetRotation(LookRotation({ahead.x, 0, ahead.z}));
  if (!who->PlayerInfo->Hp->IsDie())
    who->mCharactrerController->Teleport(Position() - Vec3(ahead.x, 0, ahead.z) * 3.5f);
}
