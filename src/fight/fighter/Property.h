// A fighter's attributes: what the fight's base row, outfit, chips, weapon and buffs make of speeds, refills, damage
// and times. Names that end in Pre are percent, those in Proportion fractions that buffs add.
#pragma once

#include <vector>

#include "fight/fighter/FightEnums.h"

class RoomUserInfo;
struct Attribute;

// By form, then by what is underfoot.
enum Ground : uint8_t { NoInk = 0, EnemyInk = 1, OwnInk = 2 };
struct ByGround {
  float empty = 0, enemy = 0, own = 0;
  float operator[](Ground ground) const { return ground == OwnInk ? own : ground == EnemyInk ? enemy : empty; }
  void Add(float value) { empty += value, enemy += value, own += value; }
};

class Property {
 public:
  void Init(const RoomUserInfo& seat);
  // For fighters without a seat; each outfit part has a main and a second attribute.
  struct Worn {
    int item = 0, mainAttribute = 0, secondAttribute = 0;
  };
  void Init(int weapon, const Worn& cloth, const Worn& tire, const Worn& shoes, const std::vector<int>& runes);

  void AddAttributeOne(int attributeID);
  void AddAttributeOfItem(int itemID, int attributeID);  // by the item's stars
  void AddAddAttributeValueIn(ItemAttributeType type, float value);
  void AddAmplifier(AddAmplifierEnum type, float value);

  // Per second, by form and ground
  float MoveSpeed(bool fish, Ground ground) const;
  float InkSpeed(bool fish, Ground ground) const;
  float BloodSpeed(bool fish, Ground ground) const;

  float getBloodMax() const;
  float getInkValueMax() const;
  float getEnergySpeed() const;
  float getReliveTime() const;
  float getReliveLoseEnergy() const;
  float getBigJumpCd() const;
  float GetAttackPre() const;
  float GetMainAttackPre() const;
  float GetDeputyAttackPre() const;
  float GetAttackFixed() const;
  float GetAttactDistancePre() const;
  float GetMainAttactDistancePre() const;
  float GetAttackDiantanceFixed() const;
  float GetAttactWidthPre() const;
  float GetMainAttactWidthPre() const;
  float GetMainXuliTimePre() const;
  float GetSkillCDPre() const;
  float GetSkillCDFixed() const;
  float GetInkCostPre() const;
  float GetFireSpeed() const;

  int killScore = 0;   // for who kills this fighter
  int killEnergy = 0;  // percent of the killer's gauge
  int energyMaxValue = 0;

  // Set by buffs while they last
  float CostInkProportion = 0, MoveSpeedProportion = 0, WeaponAttackProportion = 0, AttactDistanceProportion = 0,
        AttactWidthProportion = 0, WeaponXuliProportion = 0;
  bool IsCanCanPenetration = false;  // shots pass through walls

 private:
  static float Percent(float bonus) { return 1 + bonus * 0.01f; }
  void Base();
  void Equip(const RoomUserInfo& seat);
  void AddItem(int itemId);
  void AddWeaponBlood(int weapon);

  float bloodMax = 0, inkValueMax = 0, energySpeed = 0, reliveTime = 0;
  float reliveLoseEnergyPre = 0;  // a factor: -1 empties the gauge
  float bloodMaxPre = 0, inkValueMaxPre = 0, energySpeedPre = 0, reliveTimePre = 0, inkCostPre = 0, bigJumpCdPre = 0;
  float mainAttackPre = 0, deputyAttackPre = 0, attack = 0;
  float attactDistancePre = 0, attactDistance = 0, attactWidthPre = 0, WeaponXuliPre = 0;
  float skillCDPre = 0, skillCD = 0, attackSpeedOfMachineGunPre = 0;
  float healPre = 0;               // of the hit points that own ink gives back
  ByGround movePre[2], inkPre[2];  // person, ink-fish
  ByGround move[2], ink[2], blood[2];
};
