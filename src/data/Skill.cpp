/*
 * Unpacks the text columns of a skill row and works out the values the skill has for the fighter
 * using it. The results are stored in the row itself, so another fighter's SetProperty overwrites
 * them. Setters that take a pointer accept null: attack then stays at the row's base value,
 * distance and width become 0, and penetration is off. Several setters also use up counted buffs,
 * so calling them has a cost beyond the calculation.
 */
#include "data/Skill.h"

#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "engine/base/log.h"

namespace {
constexpr int BuffWeaponAttack = 10, BuffXuliTime = 22, BuffAttackDistance = 23, BuffAttackWidth = 24,
              BuffPenetration = 25;
constexpr float ShortestCD = 0.02f;  // one fixed step
}  // namespace

void Skill::Init() { InitSkillVoice(); }

void Skill::InitSkillVoice() {
  if (SkillVoice.empty()) return;
  const Cells voices = Cell("SkillVoice", SkillVoice).Split("#");
  // Only a text of exactly two parts counts: "101#102" gives 101 for boys and 102 for girls.
  // Otherwise both numbers stay as they are.
  if (voices.size() != 2) return;
  SkillVoiceBoy = voices[0].Int();
  SkillVoiceGirl = voices[1].Int();
}

// DamageRange is read as one radius or as three sizes, depending on DamageRangeType; for other
// types neither result is touched.
void Skill::SetDamageRange() {
  const Cell range("DamageRange", DamageRange);
  if (DamageRangeType == static_cast<int>(DamageRangeType::半径范围内伤害)) {
    DamageRadius = range.Float();
  } else if (DamageRangeType == static_cast<int>(DamageRangeType::空间范围内伤害)) {
    const Cells sizes = range.Split(Commas);
    DamageSpace = {sizes[0].Float(), sizes[1].Float(), sizes[2].Float()};
  }
}

void Skill::SetBuffPool() {
  // Cleared first, so that a repeated call doesn't double the list. Ids without a buff row are
  // skipped silently, and the pointers refer to rows owned by GameCache::buffs.
  SkillBuffs.clear();
  if (BuffIDPool.empty()) return;
  for (const Cell& id : Cell("BuffIDPool", BuffIDPool).Split(Commas))
    if (const Buff* const buff = GameCache::buffs.Find(id.Int())) SkillBuffs.push_back(buff);
}

// Each call takes uses from the fighter's counted buffs, so run it once per action and not merely
// to look at values.
void Skill::SetProperty(SkillUser& user) {
  SetXuliTime(user);
  SetAttackDistance(&user);
  SetAttackValue(&user);
  SetAttackWidth(&user);
  SetCanPenetration(&user);
  SetSkillCDTime(user);
}

void Skill::SetXuliTime(SkillUser& user) {
  // The bonus is read before the use is taken, so a buff's last use still counts. The setters
  // below keep the same order.
  CXuliTime = QianyaoTime * user.SkillBonus().MainXuliTimePre;
  user.UseBuffCount(BuffXuliTime);
}

void Skill::SetAttackDistance(SkillUser* user) {
  AttackDistance = 0;
  if (!user) return;
  const SkillUser::Bonus bonus = user->SkillBonus();
  const bool main = SkillType == static_cast<int>(SkillTypes::普通攻击);
  // The factor applies to the row's distance, the fixed part is added after it: 10 with a factor
  // of 1.2 and 1 fixed gives 13. Only a normal attack has its own factor and uses up the distance
  // buff.
  AttackDistance =
      Distance * (main ? bonus.MainAttactDistancePre : bonus.AttactDistancePre) + bonus.AttackDiantanceFixed;
  if (main) user->UseBuffCount(BuffAttackDistance);
}

// Normal attacks and grenades each have their own factor; other skills get only the fixed
// addition. A normal attack of 20 with a factor of 1.5 and 5 fixed gives 35.
void Skill::SetAttackValue(SkillUser* user) {
  CAttackValue = AttackValue;
  if (!user) return;
  const SkillUser::Bonus bonus = user->SkillBonus();
  if (SkillType == static_cast<int>(SkillTypes::普通攻击)) {
    CAttackValue *= bonus.MainAttackPre;
    user->UseBuffCount(BuffWeaponAttack);
  } else if (SkillType == static_cast<int>(SkillTypes::手雷)) {
    CAttackValue *= bonus.DeputyAttackPre;
  }
  CAttackValue += bonus.AttackFixed;
}

void Skill::SetAttackWidth(SkillUser* user) {
  AttackWidth = 0;
  if (!user) return;
  const SkillUser::Bonus bonus = user->SkillBonus();
  const bool main = SkillType == static_cast<int>(SkillTypes::普通攻击);
  AttackWidth = DyeingWidth * (main ? bonus.MainAttactWidthPre : bonus.AttactWidthPre);
  if (main) user->UseBuffCount(BuffAttackWidth);
}

void Skill::SetCanPenetration(SkillUser* user) {
  IsCanCanPenetration = user && user->SkillBonus().IsCanCanPenetration;
  // Unlike distance, attack and width, this takes a use for every type of skill.
  if (user) user->UseBuffCount(BuffPenetration);
}

// A CDTime of 0 stays 0, so the lower limit applies only to skills that have a cooldown. 2 seconds
// with a factor of 0.5 and 1 second fixed would come to 0 and is raised to 0.02.
void Skill::SetSkillCDTime(const SkillUser& user) {
  const SkillUser::Bonus bonus = user.SkillBonus();
  // However much a fighter's bonuses take off, a skill never repeats within one step.
  CSkillCDTime = CDTime > 0 ? std::max(CDTime * bonus.SkillCDPre - bonus.SkillCDFixed, ShortestCD) : 0;
}

std::string Skill::GetPlaceItemName() const {
  switch (static_cast<SkillEnums>(SkillEnum)) {
    case SkillEnums::JingZhiHuaXianJing:
      return "JingZhiHua";
    case SkillEnums::Turret:
      return "Turret";
    case SkillEnums::InkMine:
    case SkillEnums::SpringTrap:
    case SkillEnums::CarePackage:
      return "InkMine";
    default:
      return "Place";
  }
}

// The pointer leads to the shared table row, not a copy, so changes made through it show up for
// everyone who uses that skill.
Skill* Skill::GetHeroSkillByID(int skillID) {
  Skill* const row = GameCache::BaseSkills.Find(skillID);
  if (!row) LogError("-----GameCache.HeroSkillInfoDatas 不存在：{}", skillID);
  return row;
}
