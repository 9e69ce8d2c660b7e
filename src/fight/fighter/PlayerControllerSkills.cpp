// The skills that a fighter has: from its weapon, a buff, a mech.
#include "character/EquipsController.h"
#include "data/Item.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "ui/UITool.h"

static void Detach(const std::shared_ptr<BaseSkill>& skill) {
  if (skill) skill->RemoveAction();
}

void PlayerControllerManager::SetSkill(const Item& weapon) {
  RemoveAction();
  UITool::SetSkillInfo(*this, weapon.SkillID1, weapon.SkillID4);
  for (const int skill : {weapon.SkillID3, weapon.SkillID2, weapon.SkillID5})
    if (skill) UITool::SetSkillInfo(*this, skill);
  changeGunSkill = BaseSkill::Make("ChangeGunSkill", Skill());
  changeGunSkill->SetAction(*this);
}

void PlayerControllerManager::RemoveAction() {
  for (const auto& skill : {attackSkill, activeSkill, grenadeSkill, PassiveSkill}) Detach(skill);
}

void PlayerControllerManager::CutSkills() {
  for (const auto& skill : {attackSkill, grenadeSkill, activeSkill, changeGunSkill, jijiaSkill})
    if (skill) skill->Cut();
}

void PlayerControllerManager::TakeInHand(const Item& weapon) {
  CutSkills();
  AnimatorController->ResetOfAllWeapon();
  EquipController->GenerateWeapon(weapon.ID, Object().Layer());
}

void PlayerControllerManager::ChangeAttackSkill(const Item& item) {
  UITool::SetSkillInfo(*this, item.SkillID1, item.SkillID4);
  TempData.shot = nullptr;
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
  if (PassiveSkill) PassiveSkill->StartPassive();
}

void PlayerControllerManager::SetSkillBecauseOfBuff(int skillId) { UITool::SetSkillInfo(*this, skillId); }

void PlayerControllerManager::InitTakeJijia(int mechItemId) {
  if (const Item* const mech = Item::GetItemByID(mechItemId)) UITool::SetJijiaSkillInfo(*this, mech->SkillID1);
}

std::shared_ptr<BaseSkill> PlayerControllerManager::GetSkill(int slotKind) const {
  return slotKind == 3 ? activeSkill : slotKind == 2 ? grenadeSkill : attackSkill;
}
