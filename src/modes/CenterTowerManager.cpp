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
#include "fight/flow/IMode.h"
#include "fight/model/AnimatorController.h"
#include "modes/EnemyMachineGunSkill.h"
#include "modes/TowerListManager.h"
#include "startup/LiveForEver.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/Msg.h"

static const RegisterComponent<CenterTowerManager> registered;

namespace {
constexpr float LongestSeat = 15;  // seconds
constexpr float ChargeTime = 0.5f;
constexpr int Boom = 60009;

Ref<PlayerControllerManager> FighterAt(int seat) {
  const RoomInfo::Seat user = GameCache::RoomInfo->GetRoomUserByLoc(seat, true);
  return user ? GameCache::GetPlayerPCM(user->gid) : nullptr;
}
}  // namespace

bool CenterTowerManager::isEnergyEnough(int seat) const {
  return !sitUserLoc && TowerListManager::Instance && TowerListManager::Instance->CoreOf(seat % 2).MyHomeEnergyEnough();
}

void CenterTowerManager::Begin() {
  fullPrompt->SetActive(false);
  Attack_hints->SetActive(false);
}

void CenterTowerManager::EachFrame() {
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  fullPrompt->SetActive(own && isEnergyEnough(own->PlayerInfo->ORoomUserInfo->Loc()));
  sits += Time::Delta();
  if (!sitUserLoc) return;
  if (!rider || rider->PlayerInfo->Hp->IsDie() || sits > LongestSeat) GetDown();
}

void CenterTowerManager::Do(int seat, Step step, int target) {
  if (const Ref<PlayerControllerManager> fighter = FighterAt(seat))
    IMode::Do(*fighter->PlayerInfo, {IMode::UsesCannon, static_cast<int16_t>(step), static_cast<int16_t>(target)});
}

void CenterTowerManager::setIsSit(int seat) {
  if (Instance->isEnergyEnough(seat)) Do(seat, Step::Board);
}

void CenterTowerManager::getTargetTowerForMain(int seat, int step) {
  const TowerListManager& towers = *TowerListManager::Instance;
  if (Instance->sitUserLoc == seat)
    Do(seat, Step::Aim,
       towers.Next(1 - seat % 2, towers.getMonsterCtrlByLoc(Instance->turnToMonsterLoc), step)->myHomeLoc);
}

void CenterTowerManager::setIsAttack(int seat) {
  if (Instance->sitUserLoc == seat) Do(seat, Step::Fire, Instance->turnToMonsterLoc);
}

void CenterTowerManager::Operate(const PlayerInfo& by, Step step, int target) {
  const int seat = by.ORoomUserInfo->Loc();
  if (step == Step::Board) return SitDown(by);
  if (sitUserLoc != seat) return;
  if (step == Step::Aim) AimAt(TowerListManager::Instance->getMonsterCtrlByLoc(target));
  if (step == Step::Fire) setIsCharge(seat);
}

void CenterTowerManager::Refuse(int seat) {
  if (!seat || seat != sitUserLoc) return;
  const bool isOwn = rider && rider->PlayerInfo->IsMain();
  GetDown();
  if (isOwn) Msg::ShowMsgErr("乘坐失败！");
}

// Two may board it in the same moment: the one stays whom the deciding client heard first.
void CenterTowerManager::Hear(int seat) {
  constexpr float OnItsWay = 1;  // seconds that it takes until everybody knows
  if (seat == sitUserLoc || sits < OnItsWay || charges) return;
  seat ? Refuse(sitUserLoc) : GetDown();
  if (const Ref<PlayerControllerManager> fighter = FighterAt(seat); fighter && !fighter->PlayerInfo->RunsHere())
    SitDown(*fighter->PlayerInfo);
}

void CenterTowerManager::SitDown(const PlayerInfo& by) {
  const Ref<PlayerControllerManager> fighter = GameCache::GetPlayerPCM(by.UserId);
  if (sitUserLoc || !fighter) return;
  sitUserLoc = by.ORoomUserInfo->Loc();
  rider = fighter;
  sits = 0;
  fighter->AnimatorController->SetTrigger("TowerUp");
  if (by.RunsHere()) {
    if (by.Form() == SelfMode::墨鱼) fighter->rpcPlayerManager->ChangeToHuman(false);
    fighter->PlayerInfo->locks.Add(*this);
    fighter->Object().SetParent(Seat, Keep::Local);
    fighter->Object().SetLocalPosition(Vec3(0));
    fighter->Object().SetLocalRotation(Quat(1, 0, 0, 0));
  }
  AimAt(TowerListManager::Instance->Next(1 - sitUserLoc % 2));
}

void CenterTowerManager::AimAt(const Ref<Tower>& target) {
  if (!target) return;
  turnToMonsterLoc = target->myHomeLoc;
  TowerRotate(target);
}

void CenterTowerManager::TowerRotate(const Ref<Tower>& target) {
  constexpr float Above = 5;
  const Vec3 place = target->Position();
  Attack_hints->SetPosition(place + Up * Above);
  Attack_hints->SetActive(true);
  Tween::LookAt(rotateTransform, {place.x, rotateTransform->Position().y, place.z}, 0.5f);
  if (rider && rider->PlayerInfo->IsMain() && LiveForEver::CameraFlow)
    LiveForEver::CameraFlow->SetCameraLookAtTarget(place + Up * 2.0f);
}

// Whoever is thrown out meanwhile has fired nothing.
void CenterTowerManager::setIsCharge(int seat) {
  if (std::exchange(charges, true)) return;
  const RoomInfo& room = *GameCache::RoomInfo;
  const Colour colour = (seat % 2 ? room.LeftColor : room.RightColor).ToColor().Alpha(1);
  EffectRecoveryManager::ShowOn(Gun, EffectRecoveryManager::GetEffectGameObject("muzzle_charging", colour));
  if (rider) rider->AnimatorController->SetTrigger("TowerFire");
  After(ChargeTime, [this, seat] {
    if (sitUserLoc == seat) TowerAttack(seat);
  });
}

// The energy of the whole side goes into one shot.
void CenterTowerManager::TowerAttack(int seat) {
  const TowerListManager& towers = *TowerListManager::Instance;
  const Ref<Tower> target = towers.getMonsterCtrlByLoc(turnToMonsterLoc);
  if (!target) return;
  towers.CoreOf(seat % 2).Energy = 0;
  const RoomInfo& room = *GameCache::RoomInfo;
  const float flight = EnemyMachineGunSkill::MonsterFire(*this, Data.GunDataID,
                                                         {.from = Gun->Position(),
                                                          .to = target->Position() + Up * 2.0f,
                                                          .colour = seat % 2 ? room.LeftColor : room.RightColor});
  AudioManager::PlayAudio(Boom);
  if (rider) target->BeHitWithBasicInfo(*rider->PlayerInfo);
  target->After(flight, [target] {
    if (TowerListManager::Instance) TowerListManager::Instance->BulletFlyOver(*target);
  });
  leaves = After(2.5, [this] { GetDown(); });
}

void CenterTowerManager::GetDown() {
  if (!std::exchange(sitUserLoc, 0)) return;
  leaves.Stop();
  sits = 0;
  charges = false;
  Attack_hints->SetActive(false);
  const Ref<PlayerControllerManager> who = std::exchange(rider, nullptr);
  if (who && !who->PlayerInfo->Hp->IsDie()) who->AnimatorController->SetTrigger("Stand");
  if (!who || !who->PlayerInfo->RunsHere()) return;
  who->PlayerInfo->locks.Remove(*this);
  who->Object().SetParent(nullptr);
  const Vec3 ahead = Seat->ForwardAxis();
  who->Object().SetRotation(LookRotation({ahead.x, 0, ahead.z}));
  if (!who->PlayerInfo->Hp->IsDie())
    who->mCharactrerController->Teleport(Position() - Vec3(ahead.x, 0, ahead.z) * 3.5f);
}
