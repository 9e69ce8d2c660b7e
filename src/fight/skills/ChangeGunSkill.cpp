// Another weapon in the fighter's hands, for as long as the energy lasts. Every fighter has one of these besides his
// skills: it gives him back his own weapon when he dies and when the fight ends.
#include "fight/skills/ChangeGunSkill.h"

#include "core/Debuger.h"
#include "data/Cell.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "fight/camera/CrosshairController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/model/AnimatorController.h"
#include "figures/EquipsController.h"

static const BaseSkill::Is<ChangeGunSkill> registered("ChangeGunSkill");

// Null when the fighter has no seat in the room. The callers keep that as an unknown original
// weapon, and then nothing is given back.
static const Item* EquippedBy(const PlayerControllerManager& fighter) {
  const Ref<RoomUserInfo> seat = fighter.PlayerInfo->ORoomUserInfo;
  return seat ? GameCache::Items.Find(seat->UserEquips.WeaponID) : nullptr;
}

void ChangeGunSkill::SetAction(PlayerControllerManager& fighter) {
  BaseSkill::SetAction(fighter);
  originGunItem = EquippedBy(fighter);
}

void ChangeGunSkill::UserSkill() {
  // The row's BuffIDPool cell is read as a number here and serves as the ID of the weapon item.
  if (IsCanDoSkill() && IsEnoughCostInk()) Send(SkillState::开始, Cell("BuffIDPool", Data.BuffIDPool).Int());
}

void ChangeGunSkill::UserSkillEnd() {
  // A dead fighter gets his weapon back through PlayerDie instead.
  if (originGunItem && !pcm->PlayerInfo->Hp->IsDie()) Send(SkillState::结束, originGunItem->ID);
}

void ChangeGunSkill::Send(SkillState state, int weapon) {
  const std::shared_ptr<SkillMessage> message = Message(state);
  // The item's ID travels as a float and DoAction cuts it back to an int: 1203 becomes 1203.0 and
  // then 1203 again. Whole numbers survive this exactly up to 16777216.
  message->SkillPargam = static_cast<float>(weapon);
  DoAction(message);
}

void ChangeGunSkill::ChangeGun(int weapon) {
  constexpr float TakesForm = 0.3f;
  pcm->Run(ToPersonThenDoAction(weapon, ChangeToPerson() ? TakesForm : 0));
}

Routine ChangeGunSkill::ToPersonThenDoAction(int weapon, float waitTime) {
  co_await Seconds(waitTime);
  // He may have died during the wait, and PlayerDie has then already settled what he holds.
  if (!pcm->PlayerInfo->Hp->IsDie()) Send(SkillState::持续, weapon);
}

void ChangeGunSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  if (pcm->PlayerInfo->IsMain()) pcm->AddSkillMsgToCache(message);
  if (message->CSkillState == SkillState::开始) ShowBanner();
  const int weapon = Truncate(message->SkillPargam);
  if (const Item* const item = GameCache::Items.Find(weapon)) {
    Debuger::Log("更换武器:{}Skill:{}", item->Name, item->SkillID1);
    pcm->PlayerInfo->ResetBrush();
    // Only ChangeGun sends this state, for a change with a move of the hands. Start and end
    // messages swap at once.
    if (message->CSkillState == SkillState::持续)
      SwapSlowly(*item);
    else
      Swap(*item);
  } else {
    Debuger::LogError("不存在该武器：{}", weapon);
  }
  BaseSkill::DoAction(message);
}

void ChangeGunSkill::SwapSlowly(const Item& weapon) {
  if (pcm->PlayerInfo->Form() == SelfMode::墨鱼) return Swap(weapon);  // it dived again
  takes = &weapon;
  pcm->PlayerInfo->locks.Add(hold, Locks::Act);
  pcm->AnimatorController->SetChangeWeapon([self = Ref(this)] {
    if (self) self->Cut();
  });
}

// It has the new weapon at the move's event or when something ends the move, whichever comes first.
void ChangeGunSkill::Cut() {
  BaseSkill::Cut();
  // The pending weapon is cleared before the swap, so when the move's event follows an
  // interruption, or the other way round, the second call swaps nothing.
  if (const Item* const weapon = std::exchange(takes, nullptr)) Swap(*weapon);
}

void ChangeGunSkill::Swap(const Item& weapon) {
  pcm->TakeInHand(weapon);
  pcm->PlayerInfo->PWeapon = &weapon;
  pcm->ChangeAttackSkill(weapon);
  // The weapon and the attack skill change on every client that gets the message, but the buttons
  // and the crosshair belong to the main fighter alone.
  if (!pcm->PlayerInfo->IsMain()) return;
  if (FightBaseUI::BInstance) FightBaseUI::BInstance->ResetAttackEvent(weapon.ID);
  if (CrosshairController::Instance) CrosshairController::Instance->ChangeWeaponReset();
}

void ChangeGunSkill::GameOverSkillEnd() {
  // Without the comparison, a fighter who already holds his own weapon would go through a whole
  // swap again.
  if (originGunItem && pcm->EquipController->EquipID != originGunItem->ID) Swap(*originGunItem);
}

void ChangeGunSkill::PlayerDie(int) {
  // This must come before Cut, which would otherwise put the half-taken weapon into the dead
  // fighter's hands.
  takes = nullptr;
  Cut();
  // With random weapons he keeps the one he has, and originGunItem stays as it was.
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::随机武器) return;
  originGunItem = EquippedBy(*pcm);  // he may have chosen another one since
  GameOverSkillEnd();
}

void ChangeGunSkill::UserSkillStart() { UserSkill(); }
void ChangeGunSkill::UserSkillStart(Vec3) { UserSkill(); }
