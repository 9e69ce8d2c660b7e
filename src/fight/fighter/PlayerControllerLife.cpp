// Hits, death and return of a fighter. The referee decides about them.
#include "character/EquipsController.h"
#include "character/HujiaController.h"
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/CrosshairController.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/DoPathManager.h"
#include "fight/flow/Fight.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/BeKilledInfor.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "modes/RobotBehaviorManager.h"

void PlayerControllerManager::SendHitOfPlayerMessage(PlayerControllerManager& target, float harm, Vec3 point,
                                                     int skillId, int messageIndex) {
  // A shield takes the whole hit.
  if (target.playerBuffController && target.playerBuffController->ProcessingBuffOfDefense(*this, harm)) return;
  Fight::Now()->referee->Hit(*this, target, {harm, point, skillId, messageIndex});
}

void PlayerControllerManager::SendDieToSelf(int attackID, int weaponType) {
  Fight::Now()->referee->Fall(*this, attackID, weaponType);
}

void PlayerControllerManager::SendChnageBlood(float change) { Fight::Now()->referee->Heal(*this, change); }

void PlayerControllerManager::ShowBlood(float hp) {
  // The dead are left alone; they return through WaitViceCharactrerRelive, not by a new value.
  if (!PlayerInfo->Hp->IsDie()) PlayerInfo->Hp->SetCur(hp);
}

void PlayerControllerManager::ChangeBlood(float percent) {
  // With a Max of 200, 25 percent sets 50.
  PlayerInfo->Hp->SetCur(PlayerInfo->Hp->Max * percent * 0.01f);
}

// The part that DoNormalDie, DieDealWith and DoDTSDie share. Health and the dead mark are set
// before PlayerDie, so whatever that sets off finds him dead already.
void PlayerControllerManager::Fall(int attacker, int weaponType) {
  ::PlayerInfo& info = *PlayerInfo;
  info.Hp->SetCur(0);
  info.Hp->SetDie(true);
  PlayerDie(attacker);
  info.SetAttackID(attacker);
  // Covers both the wait and the return itself.
  info.fTime = DoPathManager::UntilReturn(info) + DoPathManager::ReturnTakes;
  if (info.RunsHere() && flyController) flyController->SetEnabled(false);
  if (info.IsMain()) BeKilledInfor::Show(weaponType, attacker);
}

void PlayerControllerManager::DoNormalDie(int attacker, int weaponType, int relivePad, int newWeapon) {
  if (PlayerInfo->ORoomUserInfo) PlayerInfo->ORoomUserInfo->HpDieState = DieState::死亡;
  // 0 names no pad and keeps the earlier one; DieDealWith takes over any value.
  if (relivePad) rpcPlayerManager->FuhodianLoc = relivePad;
  if (PlayerInfo->IsOwnerRobot() && robotBehaviorManager) robotBehaviorManager->PlayerDie();
  Fall(attacker, weaponType);
  if (newWeapon) Run(DieChangeWeapon(newWeapon));
  // This timer is the way back. If he lives again by the time it fires, the call does nothing.
  After(DoPathManager::UntilReturn(*PlayerInfo), [this] { WaitViceCharactrerRelive(); });
}

// From a received frame; a later one brings it back.
void PlayerControllerManager::DieDealWith(int killer, int weaponType, int relivePad, int newWeapon) {
  rpcPlayerManager->FuhodianLoc = relivePad;
  Fall(killer, weaponType);
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::随机武器) SJWQChangeWeapon(newWeapon);
}

// Brings him in line with a received percentage. Above 0, a dead fighter returns; at 0, a living
// one dies; otherwise only the amount is corrected. His own share is rounded up before comparing,
// so 41 of 200, or 20.5 percent, matches 21 and stays untouched, and 1 of 200 counts as 1, not 0.
void PlayerControllerManager::TakeHealth(int percent, int killer, int weaponType, int relivePad, int newWeapon) {
  const bool dead = PlayerInfo->Hp->IsDie();
  if (percent > 0 && dead)
    WaitViceCharactrerRelive();
  else if (percent == 0 && !dead)
    DieDealWith(killer, weaponType, relivePad, newWeapon);
  else if (!dead && percent != Truncate(std::ceil(PlayerInfo->Hp->GetProportion() * 100)))
    ChangeBlood(static_cast<float>(percent));
}

void PlayerControllerManager::DoDTSHurt() {
  Debuger::Log("倒地");
  // The mech has to go first, because AddChangeModeMsgToCache refuses while one is called.
  JiJiaControl::JiJiaLeave(*this);
  RoomUserInfo& seat = *PlayerInfo->ORoomUserInfo;
  seat.HpDieState = DieState::倒地;
  ++seat.rescueCount;
  // The change goes to the other form, whichever that is, so it may only start from the human one;
  // otherwise he would stand up again.
  if (PlayerInfo->RunsHere() && PlayerInfo->Form() == SelfMode::人形) AddChangeModeMsgToCache();
  if (PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->ToMoyuHurt();
  After(0.2, [this] { SetMoyuIsHurt(); });
}

void PlayerControllerManager::DoDTSDie(int killer) {
  RoomUserInfo& seat = *PlayerInfo->ORoomUserInfo;
  // A second report must stop here, or AlivePlayerCount would go down twice for one fighter.
  if (seat.HpDieState == DieState::死亡) return;
  seat.HpDieState = DieState::死亡;
  JiJiaControl::JiJiaLeave(*this);
  Fall(killer, 0);
  GameCache::RoomInfo->SetAlivePlayerCount(GameCache::RoomInfo->AlivePlayerCount() - 1);
  if (PlayerInfo->RunsHere() && robotBehaviorManager) robotBehaviorManager->PlayerDie();
  if (PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->FinishFight();
  if (HJController) HJController->ChangeHujia(nullptr);
  // Both forms are hidden, and no timer is set for a return, unlike in DoNormalDie.
  appendObjectController->PersonObject->SetActive(false);
  appendObjectController->cuttlefishObject->SetActive(false);
}

void PlayerControllerManager::WaitViceCharactrerRelive() {
  // The timer of DoNormalDie and a received percentage both lead here, and whichever comes second
  // finds him alive and stops.
  if (!PlayerInfo->Hp->IsDie()) return;
  PlayerInfo->Hp->SetDie(false);
  PlayerInfo->Hp->IsReliving = true;
  if (PlayerInfo->ORoomUserInfo) PlayerInfo->ORoomUserInfo->HpDieState = DieState::未死亡;
  // He returns in human form, whatever form he died in.
  SetMsgState(MsgLocation::人形墨鱼, static_cast<int>(SelfMode::人形));
  PlayerRelive();
}

// Another weapon

Routine PlayerControllerManager::DieChangeWeapon(int rweapon) {
  co_await Seconds(1);
  const Item* const weapon = Item::GetItemByID(rweapon);
  // An unknown id leaves him the old weapon. TakeSkillsOf uses the row without a check, so this
  // has to come before it.
  if (!weapon) co_return;
  TakeInHand(*weapon);
  co_await TakeSkillsOf(rweapon, false);
}

Routine PlayerControllerManager::TakeSkillsOf(int weaponId, bool passiveToo) {
  // The id must belong to an item, and the fighter must have a seat; both callers look up the item
  // beforehand.
  const Item& weapon = *Item::GetItemByID(weaponId);
  const Ref<RoomUserInfo> seat = PlayerInfo->ORoomUserInfo;
  PlayerInfo->weaponID = weaponId;
  PlayerInfo->PWeapon = &weapon;
  // TakeWeaponSkills gets no argument, so the seat must hold the new weapon before the call.
  seat->UserEquips.WeaponID = weaponId;
  seat->TakeWeaponSkills();
  ChangeAttackSkill(weapon);
  ChangeGrenadeSkill(weapon);
  ChangeActiveSkill(weapon);
  if (passiveToo) ChangePassiveSkill(weapon);
  if (PlayerInfo->IsMain()) {
    if (FightBaseUI::BInstance) FightBaseUI::BInstance->ResetAttackEvent();
    if (CrosshairController::Instance) CrosshairController::Instance->ChangeWeaponReset();
  } else if (!passiveToo) {
    // After a death only the main player's effects are loaded ahead; with passiveToo everybody's
    // are.
    co_return;
  }
  for (const int skill : {weapon.SkillID1, seat->trueGrandeSkillId, seat->trueActiveSkillId}) {
    // One skill each second, so the three loads do not fall together.
    co_await Seconds(1);
    ScenesManager::PreLoadEffBySkillID(skill, seat->selfColor);
  }
}

void PlayerControllerManager::SJWQChangeWeapon(int rweapon) { Run(DieChangeWeapon(rweapon)); }

void PlayerControllerManager::DTSChangeWeapon(int rweapon) {
  // The item is looked up when the delayed call runs. This way changes the passive skill too, but
  // does not call TakeInHand as DieChangeWeapon does.
  After(0, [this, rweapon] {
    if (Item::GetItemByID(rweapon)) Run(TakeSkillsOf(rweapon, true));
  });
}
