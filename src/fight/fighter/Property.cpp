/*
 * Adds up what a fighter's equipment is worth and turns it into the numbers the fight uses. Init
 * first loads the base values from the row for this kind of fight and then lets suit, clothes,
 * runes, talents and weapon add to them. Flat gains go straight into the base value, while
 * percentages gather in the fields ending in Pre. The getters combine the two when asked, so the
 * order in which bonuses arrive doesn't matter.
 */
#include "fight/fighter/Property.h"

#include "core/Debuger.h"
#include "data/CharacterService.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "data/Skill.h"
#include "fight/skills/SkillServers.h"

namespace {

// First index of the tables by form. The getters index with the bool `fish`, so Person has to be 0
// and Fish 1.
constexpr int Person = 0, Fish = 1;

const FightBaseData& RowOfThisFight() {
  const auto& rows = GameCache::FightBaseList;
  // Battle royale uses the second row if the table has one, and otherwise shares the first. An
  // empty table makes at() throw.
  const bool royale = GameCache::RoomInfo->MFightStyle() == FightStyle::大逃杀 && rows.size() > 1;
  return rows.at(royale ? 1 : 0);
}

}  // namespace

// Overwrites the base values but doesn't clear the gathered percentages, so Init belongs to a
// fresh Property; on a used one the bonuses would count twice.
void Property::Base() {
  const FightBaseData& row = RowOfThisFight();
  // Points into FightBaseList itself, so that list has to stay in place as long as the pointer is
  // used.
  GameCache::FightBaseData = &row;
  energySpeed = row.EnergySp * 0.01f;
  inkValueMax = row.WaterMaxValue;
  bloodMax = row.InitialHP;
  reliveTime = row.FuHuoTime;
  reliveLoseEnergyPre = static_cast<float>(row.DeathEnergy);
  killScore = row.SkillScore;
  killEnergy = row.SkillEnergy;
  energyMaxValue = row.EnergyMaxValue;
  // The three entries follow Ground and are indexed with it: neutral, enemy, own. All the tables
  // below keep that order.
  move[Person] = {row.ZhongliMoveSp, row.DifangMoveSp, row.YoufangMoveSp};
  move[Fish] = {row.MoyuZhongliMoveSp, row.MoyuDiFangMoveSp, row.MoyuYouFangMoveSp};
  // In hundredths in the table. Enemy ink refills nobody.
  ink[Person] = {row.PeopleZhongLiHuiMo * 0.01f, 0, row.PeopleYouFangHuiMo * 0.01f};
  ink[Fish] = {row.SPZhongLiHuiMo * 0.01f, 0, row.SPYouFangHuiMo * 0.01f};
  // Unlike ink, these rates are taken from the row unscaled. Neutral ground neither hurts nor
  // heals.
  blood[Person] = {0, row.PeopleDiFangWurang, row.PeopleYouFangJingHua};
  blood[Fish] = {0, row.SPDiFangWuRang, row.SPYouFangJingHua};
}

void Property::Init(const RoomUserInfo& seat) {
  Base();
  // In battle royale what is worn doesn't count, so everybody starts from the same base values.
  if (GameCache::RoomInfo->MFightStyle() != FightStyle::大逃杀) Equip(seat);
}

// For equipment given by hand instead of by a seat. The runes here are item ids and go through
// AddItem, while the seat's list in Equip holds attribute ids.
void Property::Init(int weapon, const Worn& cloth, const Worn& tire, const Worn& shoes, const std::vector<int>& runes) {
  Base();
  for (const Worn& part : {cloth, tire, shoes})
    for (const int attribute : {part.mainAttribute, part.secondAttribute}) AddAttributeOfItem(part.item, attribute);
  for (const int rune : runes) AddItem(rune);
  AddWeaponBlood(weapon);
}

void Property::Equip(const RoomUserInfo& seat) {
  const UserEquipeds& worn = seat.UserEquips;
  // A suit counts itself, plus those worn parts whose slot it leaves at 0. If just its Hat is 0,
  // TireID counts and ClothID and ShoesID don't. A suit without a row among the Emboitements
  // counts alone.
  if (const Item* const suit = Item::GetItemByID(worn.SuitID)) {
    AddItem(worn.SuitID);
    // What the suit leaves open shows and counts what is worn below it.
    if (const Emboitement* const parts = GameCache::Emboitements.Find(suit->Emboitement)) {
      if (parts->Hat == 0) AddItem(worn.TireID);
      if (parts->Clothes == 0) AddItem(worn.ClothID);
      if (parts->Shoes == 0) AddItem(worn.ShoesID);
    }
  } else {
    for (const int part : {worn.ClothID, worn.TireID, worn.ShoesID}) AddItem(part);
  }
  for (const int rune : seat.runeTpList) AddAttributeOne(rune);
  for (const CharacterInnate& talent : seat.talents)  // whose ids are those of the amplifiers
    if (const InnateLevel* const row = CharacterService::GetInnateLevel(talent.InnateID, talent.Level))
      AddAmplifier(static_cast<AddAmplifierEnum>(talent.InnateID), CharacterService::Percent(*row));
  AddWeaponBlood(worn.WeaponID);
}

void Property::AddItem(int itemId) {
  // An id of 0 or less means that nothing is worn there and is passed over silently. An item's
  // FuncParam is the id of its attribute row.
  if (const Item* const item = itemId > 0 ? Item::GetItemByID(itemId) : nullptr) AddAttributeOne(item->FuncParam);
}

void Property::AddWeaponBlood(int weapon) {
  const Item* const item = Item::GetItemByID(weapon);
  const Skill* const skill = item ? SkillServers::GetSkillByID(item->SkillID1) : nullptr;
  // Without a skill the weapon adds no hit points. The log shows the skill's id if the item
  // exists, and otherwise the weapon's.
  if (!skill) return Debuger::LogError("{}----不存在", item ? item->SkillID1 : weapon);
  // A flat gain, so getBloodMax scales it together with the base.
  bloodMax += skill->AddBlood;
}

void Property::AddAttributeOne(int attributeID) {
  const Attribute* const row = GameCache::Attributes.Find(attributeID);
  if (!row) return Debuger::LogError("Attributes没找到属性：{}", attributeID);
  // These three are assigned in the loop and applied after it, while the other kinds add up at
  // each mention. A row that lists damage twice with an Attack of 5 gives 10, but speed listed
  // twice with 5 stays 5.
  float speed = 0, refill = 0, heal = 0;  // once, however often the row lists them
  for (const std::string_view type : Split(row->Type, ",")) switch (static_cast<PropertyInfoEnum>(ToInt(type))) {
      case PropertyInfoEnum::移动速度:
        speed = row->Speed1;
        break;
      case PropertyInfoEnum::复活时间:
        reliveTimePre += row->Safetime;
        break;
      case PropertyInfoEnum::能量回复:
        energySpeedPre += row->Energy;
        break;
      case PropertyInfoEnum::回墨效率:
        refill = row->Recover;
        break;
      case PropertyInfoEnum::耗墨效率:
        inkCostPre += row->Ink;
        break;
      case PropertyInfoEnum::伤害:
        mainAttackPre += row->Attack;
        break;
      case PropertyInfoEnum::附加血量:
        bloodMax += row->Blood;
        break;
      case PropertyInfoEnum::储墨量:
        inkValueMaxPre += row->Inkstorage;
        break;
      case PropertyInfoEnum::射程:
        attactDistancePre += row->Range;
        break;
      case PropertyInfoEnum::生命回复:
        heal = row->HealthRegen;
        break;
      default:
        break;
    }
  // Both forms get the same bonus; a kind the row doesn't list adds 0.
  for (const int form : {Person, Fish}) {
    movePre[form].Add(speed);
    inkPre[form].Add(refill);
  }
  healPre += heal;
}

void Property::AddAttributeOfItem(int itemID, int attributeID) {
  // 0 stands for an empty attribute slot and isn't reported as an error.
  if (attributeID == 0) return;
  const Item* const item = Item::GetItemByID(itemID);
  const ItemAttribute* const row = GameCache::ItemAttributes.Find(attributeID);
  if (item && row) {
    const auto values = Split(row->Value, ";");
    // Value holds one number per star, so "2;4;6" at Level 2 gives index 1 and the value 4. Level
    // 0 wraps round to a huge index, fails the size test below and ends in the log.
    const auto star = static_cast<size_t>(item->Level - 1);  // without stars: none of them
    if (const auto value = star < values.size() ? ParseFloat(values[star]) : std::nullopt)
      return AddAddAttributeValueIn(static_cast<ItemAttributeType>(row->Type), *value);
  }
  // Reached if the item, the row or the star is missing, or if the number can't be read.
  Debuger::LogError("没有这个星级的属性数据       starValue :  {}    attributeID  : {}", item ? item->Level : 0,
                    attributeID);
}

// Hit points and attack are flat amounts here; the other kinds go into percentages.
void Property::AddAddAttributeValueIn(ItemAttributeType type, float value) {
  switch (type) {
    case ItemAttributeType::复活缩短:
      reliveTimePre += value;
      return;
    case ItemAttributeType::回墨效率:
      inkPre[Person].Add(value), inkPre[Fish].Add(value);
      return;
    case ItemAttributeType::能力回复:
      energySpeedPre += value;
      return;
    case ItemAttributeType::生命增加:
      bloodMax += value;
      return;
    case ItemAttributeType::人型速度:
      inkPre[Person].Add(value);
      return;  // named a speed, and refills ink
    case ItemAttributeType::墨鱼速度:
      movePre[Fish].Add(value);
      return;
    case ItemAttributeType::墨汁存储量:
      inkValueMaxPre += value;
      return;
    case ItemAttributeType::伤害提升:
      // Goes to GetAttackFixed, whereas the damage of an attribute row or a talent is a percentage
      // in mainAttackPre.
      attack += value;
      return;
  }
  Debuger::LogError("没有这个类别的属性数据       itemAttributeType :  {}", static_cast<int>(type));
}

// A talent whose id matches no case changes nothing and isn't logged.
void Property::AddAmplifier(AddAmplifierEnum type, float value) {
  switch (type) {
    case AddAmplifierEnum::墨水总值:
      inkValueMaxPre += value;
      return;
    case AddAmplifierEnum::墨汁回复:
      inkPre[Person].Add(value), inkPre[Fish].Add(value);
      return;
    case AddAmplifierEnum::墨水消耗:
      inkCostPre += value;
      return;
    case AddAmplifierEnum::能量回复:
      energySpeedPre += value;
      return;
    case AddAmplifierEnum::复活缩短:
      reliveTimePre += value;
      return;
    case AddAmplifierEnum::攻击增加:
      mainAttackPre += value;
      return;
    case AddAmplifierEnum::血量增加:
      // A percentage, unlike the hit points from attributes and items, which are flat.
      bloodMaxPre += value;
      return;
  }
}

float Property::MoveSpeed(bool fish, Ground ground) const {
  // The general proportion is added to the bonus factor and doesn't multiply it, so the two don't
  // strengthen each other.
  return move[fish][ground] * (MoveSpeedProportion + Percent(movePre[fish][ground]));
}
float Property::InkSpeed(bool fish, Ground ground) const { return ink[fish][ground] * Percent(inkPre[fish][ground]); }
float Property::BloodSpeed(bool fish, Ground ground) const {
  // The healing bonus works on own ink alone; otherwise it would also speed up the loss on enemy
  // ink.
  return blood[fish][ground] * (ground == OwnInk ? Percent(healPre) : 1);
}

// bloodMax already holds the flat gains from weapon and items, so the percentage raises those too.
float Property::getBloodMax() const { return bloodMax * Percent(bloodMaxPre); }
float Property::getInkValueMax() const { return inkValueMax * Percent(inkValueMaxPre); }
float Property::getEnergySpeed() const { return energySpeed * Percent(energySpeedPre); }
// The bonus is negated because a larger one has to make the wait shorter. The cooldowns and the
// ink cost below do the same.
float Property::getReliveTime() const { return reliveTime * Percent(-reliveTimePre); }
float Property::getReliveLoseEnergy() const { return reliveLoseEnergyPre; }
float Property::getBigJumpCd() const { return Percent(-bigJumpCdPre) * 60; }
float Property::GetAttackPre() const { return Percent(mainAttackPre); }
// The main weapon's share is added on top of the general factor; range and width below follow the
// same pattern.
float Property::GetMainAttackPre() const { return GetAttackPre() + WeaponAttackProportion; }
float Property::GetDeputyAttackPre() const { return Percent(deputyAttackPre); }
float Property::GetAttackFixed() const { return attack; }
float Property::GetAttactDistancePre() const { return Percent(attactDistancePre); }
float Property::GetMainAttactDistancePre() const { return GetAttactDistancePre() + AttactDistanceProportion; }
float Property::GetAttackDiantanceFixed() const { return attactDistance; }
// Width is kept as a fraction and not a percentage, so it is added to 1 directly, without Percent.
float Property::GetAttactWidthPre() const { return 1 + attactWidthPre; }
float Property::GetMainAttactWidthPre() const { return GetAttactWidthPre() + AttactWidthProportion; }
float Property::GetMainXuliTimePre() const { return 1 + WeaponXuliPre + WeaponXuliProportion; }
float Property::GetSkillCDPre() const { return Percent(-skillCDPre); }
float Property::GetSkillCDFixed() const { return skillCD; }
float Property::GetInkCostPre() const { return CostInkProportion + Percent(-inkCostPre); }
float Property::GetFireSpeed() const { return Percent(-attackSpeedOfMachineGunPre); }
