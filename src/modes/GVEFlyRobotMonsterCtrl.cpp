/*
 * Runs a flying robot on every client, though only the one that decides for it steers it. Its
 * states go out through LevelController and come back as animator settings. A shot starts in
 * ShootAt, which packs target and direction into a message, and ends in FireTarget, which fires
 * the machine gun skill along that direction.
 */
#include "modes/GVEFlyRobotMonsterCtrl.h"

#include "data/Item.h"
#include "data/Skill.h"
#include "engine/anim/animator.h"
#include "fight/link/ModeMessages.h"
#include "modes/EnemyMachineGunSkill.h"
#include "modes/LevelController.h"

static const RegisterComponent<GVEFlyRobotMonsterCtrl> registered;

void GVEFlyRobotMonsterCtrl::OnFrame() { Decides() ? Recover() : GoAsTold(); }

void GVEFlyRobotMonsterCtrl::SendGVEMonsterStatue(GVEFlyRobotStatue statue) {
  LevelController::TellStatue(*this, static_cast<int>(statue));
}

void GVEFlyRobotMonsterCtrl::GVEMonsterChangeStatue(int statue) {
  const Ref<Animator> figure = Figure ? Figure->Get<Animator>() : nullptr;
  if (dead || !figure) return;
  // "AttackMagic" is switched on by the preparation and off by the spell itself, so both states
  // have to arrive in this order. States without a case, such as 飞行, leave the figure as it is.
  switch (static_cast<GVEFlyRobotStatue>(statue)) {
    case GVEFlyRobotStatue::静止:
      return figure->Set("Idle", true);
    case GVEFlyRobotStatue::蓄力:
      return figure->Trigger("AttackBefore");
    case GVEFlyRobotStatue::射击:
      return figure->Trigger("AttackTrigger");
    case GVEFlyRobotStatue::法术攻击准备:
      return figure->Set("AttackMagic", true);
    case GVEFlyRobotStatue::法术攻击:
      return figure->Set("AttackMagic", false);
    default:
      return;
  }
}

void GVEFlyRobotMonsterCtrl::ShootAt(Vec3 place, int seat, bool casts) {
  MonsterFireMessage attack;
  attack.target = seat;
  // The direction has length 1, which FireTarget relies on for its range.
  attack.vDir = Normalise(place - Gun->Position());
  attack.fireType = casts ? MonsterFireMessage::法术攻击 : MonsterFireMessage::普通攻击;
  Attack(attack);
}

void GVEFlyRobotMonsterCtrl::FireTarget(Vec3 way) {
  constexpr float Beyond = 4;
  const Item* const weapon = Item::GetItemByID(Data.GunDataID);
  const Skill* const gun = weapon ? EnemyMachineGunSkill::Of(weapon->SkillID1) : nullptr;
  if (dead || !gun) return;
  const Vec3 muzzle = Gun->Position();
  // The shot ends a little beyond the skill's range: with an AttackDistance of 20 it reaches 24
  // from the muzzle.
  EnemyMachineGunSkill::MonsterFire(*this, gun->ID,
                                    {.from = muzzle, .to = muzzle + way * (gun->AttackDistance + Beyond)});
}

void GVEFlyRobotMonsterCtrl::FireMagicTarget(Vec3 way) { FireTarget(way); }
