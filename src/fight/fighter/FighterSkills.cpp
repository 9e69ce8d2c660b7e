// The skills that a fighter has: from its weapon, a buff, a mech.
#include "core/GameCache.h"
#include "data/Item.h"
#include "engine/base/log.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/BaseSkill.h"
#include "ui/UITool.h"

// Takes back what the skill hooked up but leaves the slot as it is. Callers that need an empty
// slot clear it themselves, and an empty one is fine here.
static void Detach(const std::shared_ptr<BaseSkill>& skill) {
  if (skill) skill->RemoveAction();
}

// The old skills are detached before new ones fill the slots; once replaced, they could no longer
// be reached through them. `SkillID4` goes along with the attack skill as its second row, while
// the other three are given only if they are not 0.
void PlayerControllerManager::SetSkill(const Item& weapon) {
  RemoveAction();
  UITool::SetSkillInfo(*this, weapon.SkillID1, weapon.SkillID4);
  for (const int skill : {weapon.SkillID3, weapon.SkillID2, weapon.SkillID5})
    if (skill) UITool::SetSkillInfo(*this, skill);
  // Made from a blank row, as changing guns depends on no entry of the weapon.
  changeGunSkill = BaseSkill::Make("ChangeGunSkill", Skill());
  changeGunSkill->SetAction(*this);
}

void PlayerControllerManager::RemoveAction() {
  for (const auto& skill : {attackSkill, activeSkill, grenadeSkill, PassiveSkill}) Detach(skill);
}

// The slot is not cleared, as `SkillID1` is handed over without a check for 0. Pending skill
// messages and the firing pose belong to the old skill and are dropped with it.
void PlayerControllerManager::ChangeAttackSkill(const Item& item) {
  Detach(attackSkill);
  UITool::SetSkillInfo(*this, item.SkillID1, item.SkillID4);
  TempData.ResetSkillMSG();
  AnimatorController->SetIsFire(false);
}

// An item may bring no such skill. The slot is cleared first, so that with an ID of 0 it stays
// empty and does not keep a detached skill. The player's button is redrawn in either case.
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

// A passive skill has no button to set it off, so it is started as soon as it is there.
void PlayerControllerManager::ChangePassiveSkill(const Item& item) {
  Detach(std::exchange(PassiveSkill, nullptr));
  if (item.SkillID5) UITool::SetSkillInfo(*this, item.SkillID5);
  if (PassiveSkill) PassiveSkill->StartPassive();
}

namespace {

using Slot = std::shared_ptr<BaseSkill> PlayerControllerManager::*;
// One row says which class serves a kind and which slot of the fighter it fills, `slot` being a
// pointer to that member. Kinds may share a class, as `ShakeInk` and `Brush` do.
struct PlainKind {
  SkillEnums kind;
  const char* className;
  Slot slot;
};
// Skills that come without the fighter's bonuses: by buffs, and of robot enemies.
constexpr PlainKind PlainKinds[] = {
    {SkillEnums::Bullet, "MachineGunSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::XunLi, "XuliSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::ShakeInk, "BrushSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::Brush, "BrushSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::PaoPao, "PaoPaoGunSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::Gatling, "GatlingSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::LongJuanFeng, "LongJuanFengSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::Zliudanpao, "ZliudanpaoSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::BrushPenShakeInk, "BrushPenSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::BrushPenContinuously, "BrushPenSkill", &PlayerControllerManager::attackSkill},
    {SkillEnums::Grenade, "GrenadeSkill", &PlayerControllerManager::grenadeSkill},
    {SkillEnums::FengHouPao, "FengHouPaoSkill", &PlayerControllerManager::activeSkill},
    {SkillEnums::WuDi, "WuDiSkill", &PlayerControllerManager::activeSkill},
    {SkillEnums::HuoJianPao, "HuoJianPaoSkill", &PlayerControllerManager::activeSkill},
    {SkillEnums::AlwaysGrenade, "AlwaysGrenadeSkill", &PlayerControllerManager::activeSkill},
};

// Looks up the row, finds its kind in `PlainKinds` and puts a new skill in the slot named there: a
// row of kind `Gatling` becomes a `GatlingSkill` in `attackSkill`. An unknown ID is logged, a kind
// that is not in the table is passed over silently, and both leave the slots alone.
void GivePlain(PlayerControllerManager& fighter, int id, int second = 0) {
  const Skill* const found = GameCache::BaseSkills.Find(id);
  if (!found) return LogError("空的技能ID----：{}", id);
  const auto known = std::ranges::find(PlainKinds, static_cast<SkillEnums>(found->SkillEnum), &PlainKind::kind);
  if (known == std::end(PlainKinds)) return;
  // A copy, because the two calls below change the row and the table is shared by all fighters.
  Skill row = *found;
  row.SetDamageRange();
  row.SetBuffPool();
  const std::shared_ptr<BaseSkill> skill = BaseSkill::Make(known->className, row);
  if (const Skill* const other = GameCache::BaseSkills.Find(second)) skill->Data2 = *other;
  // The slot is filled before `SetAction`, so the skill is already in its place when it hooks
  // itself up.
  fighter.*known->slot = skill;
  skill->SetAction(fighter);
}

}  // namespace

void PlayerControllerManager::SetSkillBecauseOfBuff(int skillId) { GivePlain(*this, skillId); }

// The passive skill is detached too, but nothing here replaces it. Only the attack skill gets a
// second row.
void PlayerControllerManager::SetSkillRobotEmeny(const Item& weapon, int grenadeId, int activeId) {
  RemoveAction();
  GivePlain(*this, weapon.SkillID1, weapon.SkillID4);
  GivePlain(*this, activeId);
  GivePlain(*this, grenadeId);
}

void PlayerControllerManager::InitTakeJijia(int mechItemId) {
  if (const Item* const mech = Item::GetItemByID(mechItemId)) UITool::SetJijiaSkillInfo(*this, mech->SkillID1);
}

// Anything but 2 and 3 means the attack skill. The result is empty if the slot is.
std::shared_ptr<BaseSkill> PlayerControllerManager::GetSkill(int slotKind) const {
  return slotKind == 3 ? activeSkill : slotKind == 2 ? grenadeSkill : attackSkill;
}

// Gives the number that `GetSkill` takes: 6 gives 3, the active skill, 21 gives 2, the grenade,
// and 9 falls through to 1. A new kind of active or grenade skill has to be entered here, or it
// counts as an attack.
int PlayerControllerManager::GetSkillPos(int skillEnum) {
  for (const int active : {5, 6, 7, 11, 13})
    if (skillEnum == active) return 3;
  for (const int grenade : {8, 21, 22, 23})
    if (skillEnum == grenade) return 2;
  return 1;
}
