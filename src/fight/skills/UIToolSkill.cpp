// From a skill's row to what a fighter does with it.
#include "core/Debuger.h"
#include "core/GameCache.h"
#include "data/RoomInfo.h"
#include "engine/base/guard.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/skills/BaseSkill.h"
#include "ui/UITool.h"

namespace {

using Slot = std::shared_ptr<BaseSkill> PlayerControllerManager::*;
using P = PlayerControllerManager;
using S = SkillEnums;

// Bits to be combined: KeepsCost | MayFail is 2 + 4 = 6. Equip and SetSkillInfo test them one at a
// time with &.
enum SkillTraits : uint8_t {
  Plain = 0,
  // Equip then loads the row of the second id into Data2.
  SecondRow = 1,  // has a second way to attack
  KeepsCost = 2,  // remembers what it cost at first: buffs change that
  MayFail = 4,    // a fighter without grenade is better than none
  // Equip takes it off again right after SetAction, but leaves it in its slot.
  Detached = 8,   // doesn't follow its fighter
};

// Ties the number in a skill's row to the class that acts it out and to the fighter's member that
// holds it.
struct SkillKind {
  S kind;
  // The name under which a class registers itself with BaseSkill::Is. Null makes Equip build a
  // plain BaseSkill.
  const char* className;
  // A pointer to a member, so that the same code in Equip fills whichever slot a kind uses. Kinds
  // with the same slot replace each other: a fighter has one grenadeSkill, whether it throws or
  // places something.
  Slot slot;
  uint8_t traits = Plain;
};
// Searched from the front by kind, so a second row for the same kind would not be found. Several
// kinds may share a class, as ShakeInk and Brush do with BrushSkill, and differ only by the values
// in their rows. A kind that isn't listed becomes OtherKind in SetSkillInfo, and HasKind denies
// it.
constexpr SkillKind Kinds[] = {
    {S::Bullet, "MachineGunSkill", &P::attackSkill},
    {S::XunLi, "XuliSkill", &P::attackSkill, SecondRow},
    {S::ShakeInk, "BrushSkill", &P::attackSkill, SecondRow},
    {S::Brush, "BrushSkill", &P::attackSkill, SecondRow},
    {S::FengHouPao, "FengHouPaoSkill", &P::activeSkill},
    {S::WuDi, "WuDiSkill", &P::activeSkill},
    {S::HuoJianPao, "HuoJianPaoSkill", &P::activeSkill},
    {S::Grenade, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::PaoPao, "PaoPaoGunSkill", &P::attackSkill},
    {S::Gatling, "GatlingSkill", &P::attackSkill},
    {S::ChangeGun, "ChangeGunSkill", &P::activeSkill, Detached},
    {S::LongJuanFeng, "LongJuanFengSkill", &P::attackSkill},
    {S::AlwaysGrenade, "AlwaysGrenadeSkill", &P::activeSkill},
    {S::LiquidGrenade, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::MucusGrenade, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::LandmindGrenade, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::DenonAttack, "DenonAttackSkill", &P::activeSkill},
    {S::Attraction, "ParticleCannonSkill", &P::activeSkill},
    {S::PaoPaoTujin, "PaoPaoTujinSkill", &P::grenadeSkill, KeepsCost},
    {S::PlaceItem, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::BuffPools, "BuffPoolSkill", &P::grenadeSkill, KeepsCost},
    {S::HitFloor, "HitFloorSkill", &P::activeSkill},
    {S::ControlledBomb, "ControlledBombSkill", &P::grenadeSkill, KeepsCost},
    {S::JingZhiHuaXianJing, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::QiangTuiYinLang, "LoudSpeakerBackSkill", &P::activeSkill},
    {S::Turret, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::BiologicalBomb, "BiologicalBombSkill", &P::activeSkill},
    {S::InkMine, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::FlowerTrap, "GrenadeSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::Haike, "HackerSkill", &P::activeSkill},
    {S::FearBomb, "FearbombSkill", &P::activeSkill},
    {S::MoshuiWuran, "InkinessSkill", &P::activeSkill, KeepsCost},
    {S::IceBomb, "IceBombSkill", &P::activeSkill},
    {S::Cardiotonic, "CardiotonicSkill", &P::grenadeSkill},
    {S::SpringTrap, "PlaceSkill", &P::grenadeSkill, KeepsCost},
    {S::CarePackage, "SupplyPackageSkill", &P::grenadeSkill, KeepsCost},
    {S::Refrigerator, "RefrigeratorSkill", &P::grenadeSkill, KeepsCost},
    {S::Zliudanpao, "ZliudanpaoSkill", &P::attackSkill},
    {S::BrushPenShakeInk, "BrushPenSkill", &P::attackSkill, SecondRow},
    {S::BrushPenContinuously, "BrushPenSkill", &P::attackSkill, SecondRow},
    {S::Immortal, "PassiveSkill", &P::PassiveSkill},
    {S::Tenacity, "PassiveSkill", &P::PassiveSkill},
    {S::Firstaid, "PassiveSkill", &P::PassiveSkill},
    {S::Guard, "PassiveSkill", &P::PassiveSkill},
    {S::Smoke, "InkinessSkill", &P::grenadeSkill, KeepsCost},
    {S::Runwild, "BuffPoolSkill", &P::grenadeSkill, KeepsCost},
    {S::Treatment, "SupplyPackageSkill", &P::grenadeSkill, KeepsCost},
    {S::Mania, "BuffPoolSkill", &P::grenadeSkill, KeepsCost},
    {S::Supervision, "SupervisionSkill", &P::activeSkill},
    {S::TeamPower, "TeamPowerSkill", &P::activeSkill},
    {S::DoubleGun, "DoubleGunSkill", &P::attackSkill},
    {S::GatlingGun, "GatlingGunSkill", &P::attackSkill},
    {S::ChuanJiaDan, "ChuanJiaDanSkill", &P::attackSkill},
    {S::Detection, "DetectionSkill", &P::grenadeSkill, KeepsCost | MayFail},
    {S::Transfer, "TransferSkill", &P::grenadeSkill, KeepsCost},
    {S::PaoPaoYanbao, "PaoYanBaoSkill", &P::grenadeSkill, KeepsCost},
    {S::PaoPaoHuiXuan, "PaoPaoHuiXuanSkill", &P::activeSkill},
    {S::HighPressureProjectile, "HighPressureProjectileSkill", &P::activeSkill},
    {S::MaiChong, "FengHouMaiChongSkill", &P::activeSkill},
    {S::EnergyShield, "EnergyShieldSkill", &P::activeSkill},
    {S::ProtectEnergy, "ProtectEnergySkill", &P::activeSkill},
};
// A weapon that only looks like one.
constexpr SkillKind OtherKind{S::InkLeakage, nullptr, &P::attackSkill};

// Mechs have a few numbers of their own.
constexpr std::pair<S, const char*> MechKinds[] = {{S::Mech_Depredator, "MechDepredatorSkill"},
                                                   {S::Mech_Guardian, "MechGuardianSkill"},
                                                   {S::Mech_HeavyRaider, "MechHeavyRaiderSkill"}};

// A copy of the row with all values for this fighter; nothing when there is no such row.
std::optional<Skill> Prepare(int id, PlayerControllerManager& fighter) {
  const Skill* const known = GameCache::BaseSkills.Find(id);
  if (!known) return {};
  // The row in the cache is shared by all who look it up, so one fighter's values go into a copy.
  Skill row = *known;
  row.SetDamageRange();
  row.SetBuffPool();
  row.SetProperty(fighter);
  return row;
}

// Builds the skill, puts it into its slot and connects it with the fighter. The order matters: the
// row must be finished before the skill is made from it, and the old skill must be off before the
// new one gets its fighter.
void Equip(PlayerControllerManager& fighter, const SkillKind& kind, Skill row, int secondId) {
  // SetProperty has already run in Prepare, so this notes the cost with the values the fighter has
  // while he is being equipped.
  if (kind.traits & KeepsCost) row.OriginSkillCostType = row.CostType;
  // Stays null for OtherKind. The condition below therefore tests it before it builds a
  // string_view, which must not be given a null pointer. Other fighters than the main one keep
  // GrenadeSkill in that fight style, too.
  const char* made = kind.className;
  // There grenades are things, which one holds before they fly.
  if (GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 && fighter.PlayerInfo->IsMain() && made &&
      std::string_view(made) == "GrenadeSkill")
    made = "DTSGrenadeSkill";
  const auto skill = made ? BaseSkill::Make(made, row) : std::make_shared<BaseSkill>(row);
  // The slot already holds the new skill while the old one is taken off, and the local pointer
  // keeps the old one alive until that is done. With an empty slot there is nothing to take off.
  if (const auto before = std::exchange(fighter.*kind.slot, skill)) before->RemoveAction();
  // Filled before SetAction, so both rows are there once the skill has its fighter. An unknown
  // second id is no error: Data2 stays as it was made.
  if (kind.traits & SecondRow)
    if (const std::optional<Skill> second = Prepare(secondId, fighter)) skill->Data2 = *second;
  skill->SetAction(fighter);
  if (kind.traits & Detached) skill->RemoveAction();
}

}  // namespace

// True only if the kind is in the table and its class has registered. The comparison with the end
// comes first, as there is no row to read a name from otherwise. OtherKind doesn't count.
bool BaseSkill::HasKind(int skillEnum) {
  const auto kind = std::ranges::find(Kinds, static_cast<S>(skillEnum), &SkillKind::kind);
  return kind != std::end(Kinds) && IsRegistered(kind->className);
}

// SkillID2 matters only to kinds with SecondRow. An unknown SkillID1 is logged and leaves the
// fighter's slots as they were.
void UITool::SetSkillInfo(PlayerControllerManager& pcm, int SkillID1, int SkillID2) {
  const std::optional<Skill> row = Prepare(SkillID1, pcm);
  if (!row) return Debuger::LogError("空的技能ID----：{}", SkillID1);
  const auto known = std::ranges::find(Kinds, static_cast<S>(row->SkillEnum), &SkillKind::kind);
  const SkillKind& kind = known == std::end(Kinds) ? OtherKind : *known;
  // Only these kinds are built under a guard; an exception from any other goes on to the caller.
  if (kind.traits & MayFail)
    Guarded("炸弹技能有问题", [&] { Equip(pcm, kind, *row, SkillID2); });
  else
    Equip(pcm, kind, *row, SkillID2);
}

// Fills jijiaSkill alone, with neither a second row nor traits. An unknown id leaves it as it was,
// but a known row of a kind outside MechKinds sets it to null.
void UITool::SetJijiaSkillInfo(PlayerControllerManager& pcm, int SkillID1) {
  const std::optional<Skill> row = Prepare(SkillID1, pcm);
  if (!row) return Debuger::LogError("空的技能ID----：{}", SkillID1);
  std::shared_ptr<BaseSkill> skill;
  // The three kinds differ, so at most one of them matches, and going on after it changes nothing.
  for (const auto& [kind, className] : MechKinds)
    if (kind == static_cast<S>(row->SkillEnum)) skill = BaseSkill::Make(className, *row);
  if (skill) skill->SetAction(pcm);
  pcm.jijiaSkill = skill;
}
