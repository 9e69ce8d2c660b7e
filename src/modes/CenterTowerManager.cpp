/*
 * Runs a cannon that one fighter at a time can ride: he boards, aims at a tower and fires once.
 * Ask sends such a step in the name of a seat, and Operate carries one out. sitUserLoc holds the
 * rider's seat, 0 when it is empty, and GetDown is the one place that clears it, whether he fired,
 * died, vanished or stayed too long. Hear brings a client up to date that missed the boarding.
 */
#include "modes/CenterTowerManager.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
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
#include "ui/AudioManager.h"
#include "ui/EffectRecoveryManager.h"

static const RegisterComponent<CenterTowerManager> registered;

namespace {
constexpr float LongestSeat = 15, ChangesForm = 0.5f;  // seconds
constexpr int Boom = 60009;

Ref<PlayerControllerManager> FighterAt(int seat) {
  const RoomInfo::Seat user = GameCache::RoomInfo->GetRoomUserByLoc(seat, RoomInfo::InFight);
  return user ? GameCache::GetPlayerPCM(user->gid) : nullptr;
}
Colour ColourOf(int seat) {
  const RoomInfo& room = *GameCache::RoomInfo;
  // Odd seats belong to the left side, even ones to the right. TowerAttack uses the same rule for
  // the shot's colour and the core that pays for it.
  return (seat % 2 ? room.LeftColor : room.RightColor).ToColor().Alpha(1);
}

}  // namespace

void CenterTowerManager::Begin() {
  fullPrompt->SetActive(false);
  Attack_hints->SetActive(false);
}

void CenterTowerManager::EachFrame() {
  fullPrompt->SetActive(TowerListManager::Instance->isEnergyEnough());
  // Counts on with nobody in the seat, because Hear needs to know how long ago it was left.
  sits += Time::Delta();
  if (!sitUserLoc) return;
  if (!rider || rider->PlayerInfo->Hp->IsDie() || sits > LongestSeat) GetDown();
}

void CenterTowerManager::Ask(int seat, Step step, int target) {
  if (const Ref<PlayerControllerManager> fighter = FighterAt(seat))
    IMode::Do(*fighter->PlayerInfo, {IMode::UsesCannon, static_cast<int16_t>(step), static_cast<int16_t>(target)});
}

// Who has had his shot makes room.
void CenterTowerManager::Operate(int seat, Step step, int target) {
  // A second fighter is refused until the rider has fired; then he needn't wait for the rider to
  // get down.
  if (step == Step::Board && (!sitUserLoc || hasFired)) UpdateMessageSitLoc(seat);
  // Drops the steps of everybody but the rider, including a boarding that was just refused.
  if (sitUserLoc != seat) return;
  if (step == Step::Aim) UpdateMessageTurnToMonsterLoc(target);
  if (step == Step::Fire) UpdateMessageAttack(true, target);
}

void CenterTowerManager::UpdateMessageSitLoc(int seat) {
  // Boarding twice changes nothing, but after his shot the rider may board anew for another turn.
  if (seat == sitUserLoc && !hasFired) return;
  // The old rider must be let go before rider and seat are overwritten, or his lock and parent
  // would stay.
  GetDown();
  if (const Ref<PlayerControllerManager> fighter = FighterAt(seat)) SitDown(fighter);
}

// For who wasn't here when it was said.
void CenterTowerManager::Hear(int seat) {
  constexpr float OnItsWay = 1;  // seconds that it takes until everybody knows
  // What is heard may be older than the last change here, so for a second after it nothing is
  // believed. During a shot the seat is left alone as well.
  if (seat == sitUserLoc || sits < OnItsWay || hasFired) return;
  const Ref<PlayerControllerManager> fighter = FighterAt(seat);
  // A fighter who runs on this client is not seated by hearsay, as he would have boarded here. The
  // 0 only gets the present rider down.
  UpdateMessageSitLoc(fighter && fighter->PlayerInfo->RunsHere() ? 0 : seat);
}

void CenterTowerManager::SitDown(const Ref<PlayerControllerManager>& fighter) {
  const PlayerInfo& by = *fighter->PlayerInfo;
  sitUserLoc = by.ORoomUserInfo->Loc();
  rider = fighter;
  // Starting below zero gives the change of form its time: the limit comes after 15.5 seconds
  // instead of 15.
  sits = by.Form() == SelfMode::墨鱼 ? -ChangesForm : 0;
  fighter->AnimatorController->SetTrigger("TowerUp");
  XuliStart = EffectRecoveryManager::ShowOn(
      Gun, EffectRecoveryManager::GetEffectGameObject("qiangkou_xuli", ColourOf(sitUserLoc)));
  // Only the client that runs the fighter moves and locks him. GetDown undoes the lock and the
  // parent under the same condition, so the two must be changed together.
  if (by.RunsHere()) {
    if (by.Form() == SelfMode::墨鱼) fighter->rpcPlayerManager->ChangeToHuman(false);
    fighter->SetMsgState(MsgLocation::人形墨鱼, static_cast<int>(SelfMode::人形));  // so that others see it, too
    fighter->PlayerInfo->locks.Add(*this);
    fighter->Object().SetParent(Seat, Keep::Local);
    fighter->Object().SetLocalPosition(Vec3(0));
    fighter->Object().SetLocalRotation(Quat(1, 0, 0, 0));
  }
  if (by.IsMain())
    TowerListManager::Instance->getTargetTowerForMain(1, true);
  else
    TowerListManager::Instance->getTargetTowerForRobot(sitUserLoc);
}

void CenterTowerManager::UpdateMessageTurnToMonsterLoc(int homeLoc) {
  const Ref<Tower> target = TowerListManager::Instance->getMonsterCtrlByLoc(homeLoc);
  // An unknown tower leaves the old aim as it is. Aiming at the same tower again doesn't restart
  // the turn.
  if (target && std::exchange(turnToMonsterLoc, homeLoc) != homeLoc) TowerRotate(target);
}

// Whatever came of it, his turn is over.
void CenterTowerManager::UpdateMessageAttack(bool isAttack, int homeLoc) {
  // Fires only at the tower that was aimed at last. Any other target costs him the seat, but not
  // the side's energy.
  if (isAttack && sitUserLoc && homeLoc == turnToMonsterLoc) return TowerAttack();
  GetDown();
}

void CenterTowerManager::TowerRotate(const Ref<Tower>& target) {
  constexpr float Above = 5;
  const Vec3 place = target->Position();
  Attack_hints->SetPosition(place + Up * Above);
  Attack_hints->SetActive(true);
  // Looks at the target at the cannon's own height, so it turns sideways without tilting.
  Tween::LookAt(rotateTransform, {place.x, rotateTransform->Position().y, place.z}, 0.5f);
  if (rider && rider->PlayerInfo->IsMain() && LiveForEver::CameraFlow)
    LiveForEver::CameraFlow->SetCameraLookAtTarget(place + Up * 2.0f);
}

// The energy of the whole side goes into one shot.
void CenterTowerManager::TowerAttack() {
  const int seat = sitUserLoc;
  const TowerListManager& towers = *TowerListManager::Instance;
  const Ref<Tower> target = towers.getMonsterCtrlByLoc(turnToMonsterLoc);
  // The target is checked first, so a missing one doesn't use up the shot. Once hasFired is set, a
  // second Fire ends here.
  if (!target || std::exchange(hasFired, true)) return;
  if (XuliStart) XuliStart->SetActive(false);
  if (rider) rider->AnimatorController->SetTrigger("TowerFire");
  towers.CoreOf(seat % 2).Energy = 0;
  const RoomInfo& room = *GameCache::RoomInfo;
  // Gives back the flight time, after which BulletFlyOver is called for the tower.
  const float flight = EnemyMachineGunSkill::MonsterFire(*this, Data.GunDataID,
                                                         {.from = Gun->Position(),
                                                          .to = target->Position() + Up * 2.0f,
                                                          .colour = seat % 2 ? room.LeftColor : room.RightColor,
                                                          .attacker = rider ? rider->PlayerInfo->UserId : 0});
  AudioManager::PlayAudio(Boom);
  if (rider) target->BeHitWithBasicInfo(*rider->PlayerInfo);
  // The fight may be over before the shot lands, so the manager is looked up again then.
  target->After(flight, [target] {
    if (TowerListManager::Instance) TowerListManager::Instance->BulletFlyOver(*target);
  });
  // Kept so that GetDown can stop it: otherwise it would throw out whoever boards within these 2.5
  // seconds.
  leaves = After(2.5, [this] { GetDown(); });
}

void CenterTowerManager::GetDown() {
  // With an empty seat nothing happens, and sits keeps counting from when it was left.
  if (!std::exchange(sitUserLoc, 0)) return;
  leaves.Stop();
  sits = 0;
  hasFired = false;
  turnToMonsterLoc = 0;
  if (XuliStart) XuliStart->SetActive(false);
  Attack_hints->SetActive(false);
  // The field is cleared at once, while `who` is kept to undo what SitDown did to him.
  const Ref<PlayerControllerManager> who = std::exchange(rider, nullptr);
  if (who && !who->PlayerInfo->Hp->IsDie()) who->AnimatorController->SetTrigger("Stand");
  if (!who || !who->PlayerInfo->RunsHere()) return;
  who->PlayerInfo->locks.Remove(*this);
  who->Object().SetParent(nullptr);
  const Vec3 ahead = Seat->ForwardAxis();
  // Without the height he stands upright, even if the seat is tilted.
  who->Object().SetRotation(LookRotation({ahead.x, 0, ahead.z}));
  // Only the living are set down behind the cannon: with the seat facing (0, 0, 1) that is 3.5
  // back along z. The dead are released where they are.
  if (!who->PlayerInfo->Hp->IsDie())
    who->mCharactrerController->Teleport(Position() - Vec3(ahead.x, 0, ahead.z) * 3.5f);
}
