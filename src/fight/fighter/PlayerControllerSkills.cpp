// The skills that a fighter has: from its weapon, a buff, a mech.
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillKinds.h"
#include "fight/skills/SkillServers.h"
#include "figures/EquipsController.h"
#include "ui/Msg.h"
#include "ui/UITool.h"

// Accepts an empty slot. Callers that exchange the slot with nullptr first make sure that nothing
// reached from RemoveAction still finds the old skill there.
static void Detach(const std::shared_ptr<BaseSkill>& skill) {
  if (skill) skill->RemoveAction();
}

void PlayerControllerManager::SetSkill(const Item& weapon) {
  RemoveAction();
  UITool::SetSkillInfo(*this, weapon.SkillID1, weapon.SkillID4);
  // An id of 0 means that the weapon has no skill of that kind.
  for (const int skill : {weapon.SkillID3, weapon.SkillID2, weapon.SkillID5})
    if (skill) UITool::SetSkillInfo(*this, skill);
  // Made by its name with a blank row, since no weapon id leads to it.
  changeGunSkill = BaseSkill::Make("ChangeGunSkill", Skill());
  changeGunSkill->SetAction(*this);
}

void PlayerControllerManager::RemoveAction() {
  for (const auto& skill : {attackSkill, activeSkill, grenadeSkill, PassiveSkill}) Detach(skill);
}

// Interrupts without detaching, so the same skills can be used again afterwards. The passive skill
// isn't touched.
void PlayerControllerManager::CutSkills() {
  for (const auto& skill : {attackSkill, grenadeSkill, activeSkill, changeGunSkill, jijiaSkill})
    if (skill) skill->Cut();
}

void PlayerControllerManager::TakeInHand(const Item& weapon) {
  // The running skills have to end while the old weapon is still in hand, before the animator is
  // reset and the model replaced.
  CutSkills();
  AnimatorController->ResetOfAllWeapon();
  EquipController->GenerateWeapon(weapon.ID, Object().Layer());
}

void PlayerControllerManager::ChangeAttackSkill(const Item& item) {
  UITool::SetSkillInfo(*this, item.SkillID1, item.SkillID4);
  // State frames send this action, and it belongs to the former weapon.
  TempData.ResetSkillMSG();
  AnimatorController->SetIsFire(false);
}

void PlayerControllerManager::ChangeActiveSkill(const Item& item) {
  Detach(std::exchange(activeSkill, nullptr));
  if (item.SkillID2) UITool::SetSkillInfo(*this, item.SkillID2);
  if (PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->ChangeSkillButtonImg(item.ID);
}

void PlayerControllerManager::ChangeGrenadeSkill(const Item& item) {
  Detach(std::exchange(grenadeSkill, nullptr));
  if (item.SkillID3) UITool::SetSkillInfo(*this, item.SkillID3);
  if (PlayerInfo->IsMain() && FightBaseUI::BInstance) FightBaseUI::BInstance->ChangeGrenadeButtonImg(item.SkillID3);
}

void PlayerControllerManager::ChangePassiveSkill(const Item& item) {
  Detach(std::exchange(PassiveSkill, nullptr));
  if (item.SkillID5) UITool::SetSkillInfo(*this, item.SkillID5);
  // A passive skill has no button press to begin it, so it starts as soon as it is in its slot.
  if (PassiveSkill) PassiveSkill->StartPassive();
}

void PlayerControllerManager::SetSkillBecauseOfBuff(int skillId) { UITool::SetSkillInfo(*this, skillId); }

// For a while

static void ShowSkills(const PlayerControllerManager& fighter) {
  if (!fighter.PlayerInfo->IsMain()) return;
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->ResetSkillButtonIMGBecauseOfBuff();
  if (CrosshairController::Instance) CrosshairController::Instance->ChangeWeaponReset();
}

void PlayerControllerManager::LendSkill(int skillId) {
  const Skill* const row = SkillServers::GetSkillByID(skillId);
  if (!row) return;
  // Ending a lasting skill may already return its loan; the next call handles a loan that wasn't
  // lasting. So there is one loan at a time, and the skill set aside below is the fighter's own,
  // never a lent one.
  EndActiveSkillTime();
  ReturnSkill();
  const auto slot = SkillKind::Of(*row).slot;
  // The own skill is cut but not detached, because ReturnSkill puts the same object back.
  const std::shared_ptr<BaseSkill> own = std::exchange(this->*slot, nullptr);
  if (own) own->Cut();
  SetSkillBecauseOfBuff(skillId);
  loan = {slot, own, this->*slot};
  PlayerInfo->Energy.Cur = PlayerInfo->Energy.Max;
  // A weapon is there to be fired at once; an ultimate begins with its press.
  const bool lasts = static_cast<SkillCostType>(row->CostType) == SkillCostType::能量倒计时;
  if (lasts && slot == &PlayerControllerManager::attackSkill && loan->lent) BeginActiveSkillTime(*loan->lent);
  ShowSkills(*this);
}

// With another weapon it has another skill of its own meanwhile.
void PlayerControllerManager::ReturnSkill() {
  // The loan is cleared before anything else, so a nested call finds nothing left to return.
  const std::optional<Loan> ended = std::exchange(loan, std::nullopt);
  if (!ended) return;
  std::shared_ptr<BaseSkill>& held = this->*ended->slot;
  // If the slot still holds the lent skill, the own one goes back. If a weapon change has replaced
  // it, the new skill stays, and the one set aside, which belongs to the former weapon, is
  // detached.
  if (held == ended->lent) {
    Detach(held);
    held = ended->own;
  } else {
    Detach(ended->own);
  }
  ShowSkills(*this);
}

void PlayerControllerManager::BeginActiveSkillTime(BaseSkill& skill) { lasting = skill.weak_from_this(); }

void PlayerControllerManager::EndActiveSkillTime() {
  // Cleared before TimeIsUp, so that the skill no longer counts as lasting during that call and a
  // nested call does nothing.
  const std::shared_ptr<BaseSkill> ended = std::exchange(lasting, {}).lock();
  if (!ended) return;
  ended->TimeIsUp();
  if (loan && loan->lent == ended) ReturnSkill();
}

void PlayerControllerManager::UpdateEnergy(float seconds) {
  PropertyUtil& energy = PlayerInfo->Energy;
  const std::shared_ptr<BaseSkill> runs = lasting.lock();
  // CostNum is a cost per second while a skill lasts: with 20, an energy of 100 is used up in five
  // seconds. Otherwise the energy grows by EnergySpeed per second.
  energy.Add((runs ? -runs->Data.CostNum : PlayerInfo->EnergySpeed) * seconds);
  if (!runs || energy.Cur > 0) return;
  if (PlayerInfo->IsMain() && !PlayerInfo->Hp->IsDie()) Msg::Show("技能时间结束");
  EndActiveSkillTime();
}

void PlayerControllerManager::InitTakeJijia(int mechItemId) {
  // The mech has a slot of its own, so the weapon's skills stay in theirs and LeaveJijia has
  // nothing to restore. An unknown id changes no skill, but the display is still refreshed.
  if (const Item* const mech = Item::GetItemByID(mechItemId)) UITool::SetJijiaSkillInfo(*this, mech->SkillID1);
  ShowSkills(*this);
}

void PlayerControllerManager::LeaveJijia() {
  Detach(std::exchange(jijiaSkill, nullptr));
  ShowSkills(*this);
}

std::shared_ptr<BaseSkill> PlayerControllerManager::GetSkill(int slotKind) const {
  return slotKind == 3 ? activeSkill : slotKind == 2 ? grenadeSkill : attackSkill;
}

// Another weapon, in the fight

Routine PlayerControllerManager::DieChangeWeapon(int rweapon) {
  co_await Seconds(1);
  const Item* const weapon = Item::GetItemByID(rweapon);
  if (!weapon) co_return;
  TakeInHand(*weapon);
  // The passive skill stays as it was; only DTSChangeWeapon asks for a new one.
  co_await TakeSkillsOf(rweapon, false);
}

// The id must be a known one, as the row is dereferenced at once. Both callers look it up first.
Routine PlayerControllerManager::TakeSkillsOf(int weaponId, bool passiveToo) {
  const Item& weapon = *Item::GetItemByID(weaponId);
  const Ref<RoomUserInfo> seat = PlayerInfo->ORoomUserInfo;
  PlayerInfo->weaponID = weaponId;
  PlayerInfo->PWeapon = &weapon;
  // The seat has to know the new weapon before it takes that weapon's skills.
  seat->UserEquips.WeaponID = weaponId;
  seat->TakeWeaponSkills();
  ChangeAttackSkill(weapon);
  ChangeGrenadeSkill(weapon);
  ChangeActiveSkill(weapon);
  if (passiveToo) ChangePassiveSkill(weapon);
  if (PlayerInfo->IsMain()) {
    if (FightBaseUI::BInstance) FightBaseUI::BInstance->ResetAttackEvent(weaponId);
    if (CrosshairController::Instance) CrosshairController::Instance->ChangeWeaponReset();
  } else if (!passiveToo) {
    co_return;
  }
  // The new skills are already in place here. One load per second spreads the work over three
  // seconds.
  for (const int skill : {weapon.SkillID1, seat->trueGrandeSkillId, seat->trueActiveSkillId}) {
    co_await Seconds(1);
    ScenesManager::PreLoadEffBySkillID(skill, seat->selfColor);
  }
}

void PlayerControllerManager::SJWQChangeWeapon(int rweapon) { Run(DieChangeWeapon(rweapon)); }

void PlayerControllerManager::DTSChangeWeapon(int rweapon) {
  // The id is tested inside the delayed call, which keeps TakeSkillsOf from meeting an unknown
  // one. The model in hand is not changed here, unlike in DieChangeWeapon.
  After(0, [this, rweapon] {
    if (Item::GetItemByID(rweapon)) Run(TakeSkillsOf(rweapon, true));
  });
}
