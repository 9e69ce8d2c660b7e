// A skill: a weapon's shot, a grenade, an ultimate, a placed object, a passive skill, a monster's gun.
#pragma once

#include <string>
#include <vector>

#include "data/KeyedTable.h"
#include "engine/base/maths.h"
#include "engine/base/names.h"

struct Buff;

ENUM(SkillEnums, InkLeakage = 0, Bullet = 1, XunLi = 2, ShakeInk = 3, Brush = 4, FengHouPao = 5, WuDi = 6,
     HuoJianPao = 7, Grenade = 8, PaoPao = 9, Gatling = 10, ChangeGun = 11, LongJuanFeng = 12, AlwaysGrenade = 13,
     LiquidGrenade = 21, MucusGrenade = 22, LandmindGrenade = 23, GVEGatling = 30, WuKong = 31,
     HighPressureProjectile = 32, DenonAttack = 33, EnergyShield = 34, Attraction = 36, Detection = 37,
     PaoPaoTujin = 38, PaoPaoHuiXuan = 39, PaoPaoYanbao = 40, ChuanJiaDan = 41, PlaceItem = 42, BuffPools = 43,
     Transfer = 44, HitFloor = 45, MaiChong = 46, ControlledBomb = 47, JingZhiHuaXianJing = 48, QiangTuiYinLang = 49,
     Turret = 50, BiologicalBomb = 51, InkMine = 52, FlowerTrap = 53, Haike = 54, FearBomb = 55, MoshuiWuran = 56,
     IceBomb = 57, Cardiotonic = 58, SpringTrap = 59, CarePackage = 60, Refrigerator = 61, Zliudanpao = 62,
     BrushPenShakeInk = 63, BrushPenContinuously = 64, Immortal = 65, Tenacity = 66, Firstaid = 67, Guard = 68,
     Tactics = 69, Smoke = 70, Runwild = 71, Treatment = 72, Mania = 73, Invisible = 74, Supervision = 75,
     TeamPower = 76, DoubleGun = 77, GatlingGun = 78, ProtectEnergy = 79, Mech_Depredator = 1, Mech_Guardian = 2,
     Mech_Guardian_Shield = 43, Mech_HeavyRaider = 62, Mech_Bomb = 94)
ENUM(SkillTypes, 普通攻击 = 1, 大招 = 2, 手雷 = 3)
ENUM(SkillType, NormalAttack = 1, DaZhao, Grenade, DouMo)
ENUM(SkillCostType, 无消耗 = 0, 能量倒计时 = 3, CD时间 = 4, 墨水固定值 = 11, 墨水百分比 = 12, 能量固定值 = 21,
     能量百分比 = 22)
ENUM(DamageRangeType, 半径范围内伤害 = 1, 空间范围内伤害 = 2)

// What a skill takes from the fighter who uses it.
class SkillUser {
 public:
  struct Bonus {
    float MainXuliTimePre = 1;
    float AttactDistancePre = 1, MainAttactDistancePre = 1, AttackDiantanceFixed = 0;
    float MainAttackPre = 1, DeputyAttackPre = 1, AttackFixed = 0;
    float AttactWidthPre = 1, MainAttactWidthPre = 1;
    float SkillCDPre = 1, SkillCDFixed = 0;
    bool IsCanCanPenetration = false;
  };
  virtual Bonus SkillBonus() const = 0;
  // Takes one use from each buff of this type that lasts for a number of uses.
  virtual void UseBuffCount(int buffType) = 0;

 protected:
  ~SkillUser() = default;
};

struct Skill {
  int ID = 0;
  std::string Name, Desc;
  int SkillEnum = 0, SkillType = 0;
  int SkillIcon = 0;  // art resource; the next one shows an empty grenade gauge
  std::string SkillVoice;
  int CostType = 0;
  float CostNum = 0;
  int SkillEffect1 = 0;  // muzzle
  int SkillEffect2 = 0;  // bullet, bomb or placed object
  int SkillEffect3 = 0;  // impact
  float AttackValue = 0, AttackValuemax = 0, AddBlood = 0;
  float Distance = 0, DistanceMax = 0, FlySpeed = 0;
  float DyeingScale = 0;
  int DyeingIMGID = 0;
  float DyeingWidth = 0, DyeingInkMark = 0;
  int DamageRangeType = 0;
  std::string DamageRange;
  float DamageReduce = 0;
  float KeepTime = 0, QianyaoTime = 0, CDTime = 0, Xltime = 0;  // seconds
  std::string BuffIDPool;
  int SkillStorage = 0;
  int SkillObjMax = 0;  // live objects of one fighter, 0: any number
  float ViewNum = 0;    // seconds until the scope is in place, 0: no scope
  Vec3 DamageSpace{0};
  float DamageRadius = 0;
  float InkSpreadDistance = 0;
  // For the fighter who used it last.
  float CAttackValue = 0, AttackDistance = 0, CXuliTime = 0, AttackWidth = 0;
  int CCDSkillStorage = 0;
  float CSkillCDTime = 0;
  int OriginSkillCostType = 0;
  int SkillVoiceBoy = 0, SkillVoiceGirl = 0;
  FIELDS(ID, Name, Desc, SkillEnum, SkillType, SkillIcon, SkillVoice, CostType, CostNum, SkillEffect1, SkillEffect2,
         SkillEffect3, AttackValue, AttackValuemax, AddBlood, Distance, DistanceMax, FlySpeed, DyeingScale, DyeingIMGID,
         DyeingWidth, DyeingInkMark, DamageRangeType, DamageRange, DamageReduce, KeepTime, QianyaoTime, CDTime, Xltime,
         BuffIDPool, SkillStorage, SkillObjMax, ViewNum, DamageSpace, DamageRadius, InkSpreadDistance, CAttackValue,
         AttackDistance, CXuliTime, AttackWidth, CCDSkillStorage, CSkillCDTime, OriginSkillCostType, SkillVoiceBoy,
         SkillVoiceGirl)

  std::vector<const Buff*> SkillBuffs;  // what its hits put on fighters
  bool IsCanCanPenetration = false;

  void Init();
  void InitSkillVoice();
  void SetDamageRange();
  void SetBuffPool();
  // All values for this fighter. Call it right before the skill acts: the row is shared.
  void SetProperty(SkillUser& user);
  void SetXuliTime(SkillUser& user);
  void SetAttackDistance(SkillUser* user);
  void SetAttackValue(SkillUser* user);
  void SetAttackWidth(SkillUser* user);
  void SetCanPenetration(SkillUser* user);
  void SetSkillCDTime(const SkillUser& user);
  // The animation of placing its object.
  std::string GetPlaceItemName() const;
  static Skill* GetHeroSkillByID(int skillID);  // null, with a log line, when there is none
};
class SkillList : public KeyedTable<Skill, &Skill::ID> {};
