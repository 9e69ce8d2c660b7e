// Buffs, attribute bonuses, the numbers every fighter starts with, heroes, monsters.
#pragma once

#include <string>

#include "data/KeyedTable.h"
#include "engine/base/names.h"

ENUM(BuffType, 生命上限值 = 1, 恢复生命值 = 2, 每N秒恢复生命值 = 3, 增加墨水上限值 = 4, 恢复墨水值 = 5,
     每N秒恢复墨水值 = 6, 墨水消耗减少 = 7, 持续扣除墨水值 = 8, 移动速度 = 9, 主武器伤害 = 10, 伤害吸收 = 11,
     能量值 = 12, 能量值百分比 = 13, 原地复活 = 14, 涂染面积百分比 = 15, 获得特殊技能 = 16, 超级跳跃时间 = 17,
     取消控制 = 18, 扰乱控制 = 19, 禁止变形 = 20, 弹射会出生地 = 21, 蓄力时间 = 22, 攻击距离 = 23, 攻击宽度 = 24,
     可穿透墙壁 = 25, 破裂爆炸 = 26, 骇客 = 27, 墨水污染 = 28, 无敌 = 29, 每秒恢复 = 30, 倒地体力条扣减 = 31, 敢死 = 32,
     坚韧 = 33, 急救 = 34, 据守 = 35, 侦查 = 36, 每秒生命值移除 = 90, 负重 = 91, 防弹衣 = 92)
ENUM(BuffOverType, TimeOver = 0, CountOver = 1)

struct Buff {
  int BuffID = 0;  // up to 32767: it travels in 16 bits
  std::string BuffName, TriggerItemNameDes;
  int BuffType = 0, BuffParam1 = 0, BuffParam2 = 0;
  int OverNextBuff = 0;  // follows when this one ends; 0: none
  int ValidityType = 0;  // BuffOverType
  float Validity = 0;    // seconds, or uses
  int ItemMode = 0, ItemIcon = 0, Effects = 0;
  FIELDS_CLOSED(BuffID, BuffName, TriggerItemNameDes, BuffType, BuffParam1, BuffParam2, OverNextBuff, ValidityType,
                Validity, ItemMode, ItemIcon, Effects)
};
class BuffList : public KeyedTable<Buff, &Buff::BuffID> {};

// The kinds of attributes; their names are their labels.
ENUM(PropertyInfoEnum, 移动速度 = 1, 复活时间, 能量回复, 回墨效率, 耗墨效率, 伤害, 附加血量, 储墨量, 射程, 生命回复,
     攻击速度, 机枪攻击力, 狙击枪攻击力, 刷子攻击力, 加特林攻击力, 泡泡枪攻击力)

// What an outfit or a chip gives; `Type` lists the kinds that count.
struct Attribute {
  int ID = 0;
  std::string Type;
  float Speed1 = 0, Safetime = 0, Energy = 0, Recover = 0, Ink = 0, Attack = 0, Blood = 0, Inkstorage = 0, Range = 0,
        HealthRegen = 0, Aspd = 0, MachineGun = 0, SniperRifle = 0, Brush = 0, Gatling = 0, Shotgun = 0;
  FIELDS(ID, Type, Speed1, Safetime, Energy, Recover, Ink, Attack, Blood, Inkstorage, Range, HealthRegen, Aspd,
         MachineGun, SniperRifle, Brush, Gatling, Shotgun)
};
class AttributeList : public KeyedTable<Attribute, &Attribute::ID> {};

// What holds for every fighter of a fight. The second row is for battle royale.
struct FightBaseData {
  int ID = 0;
  std::string AllMoveSpeed;
  float WaterMaxValue = 0, InitialHP = 0, HuiMoSp = 0;
  std::string AllHuiMo;
  int EnergyMaxValue = 0;
  float EnergySp = 0;   // hundredths a second
  int SkillEnergy = 0;  // percent of the gauge for each kill
  int DeathEnergy = 0;  // -1 empties the gauge at death
  std::string AllWurang, AllJingHua;
  float FuHuoTime = 0;  // seconds until a dead fighter is back
  int SkillScore = 0;
  float GunEnergy = 0, GunKillEnergy = 0, GunSkillEnergy = 0;
  float neutrality = 0, enemy = 0;  // paint score a pixel: on free ground, on the other team's ink
  std::string AllKillEnemy;
  float DLDFuhuoWudiTime = 0;
  // Read by Init from the packed columns. Speeds and refills: person, then ink-fish; on neutral ground, on the other
  // team's ink, on the own.
  float ZhongliMoveSp = 0, DifangMoveSp = 0, YoufangMoveSp = 0;
  float MoyuZhongliMoveSp = 0, MoyuDiFangMoveSp = 0, MoyuYouFangMoveSp = 0;
  float PeopleZhongLiHuiMo = 0, PeopleDiFangiHuiMo = 0, PeopleYouFangHuiMo = 0;
  float SPZhongLiHuiMo = 0, SPDiFangHuiMo = 0, SPYouFangHuiMo = 0;
  float PeopleDiFangWurang = 0, SPDiFangWuRang = 0;      // hit points a second on the other team's ink
  float PeopleYouFangJingHua = 0, SPYouFangJingHua = 0;  // on the own
  float NormalKill = 0, TwoEvenKill = 0, ThreeEvenKill = 0, FourEvenKill = 0, FiveEvenKill = 0, EvenKill = 0;
  FIELDS(ID, AllMoveSpeed, WaterMaxValue, InitialHP, HuiMoSp, AllHuiMo, EnergyMaxValue, EnergySp, SkillEnergy,
         DeathEnergy, AllWurang, AllJingHua, FuHuoTime, SkillScore, GunEnergy, GunKillEnergy, GunSkillEnergy,
         neutrality, enemy, AllKillEnemy, DLDFuhuoWudiTime, ZhongliMoveSp, DifangMoveSp, YoufangMoveSp,
         MoyuZhongliMoveSp, MoyuDiFangMoveSp, MoyuYouFangMoveSp, PeopleZhongLiHuiMo, PeopleDiFangiHuiMo,
         PeopleYouFangHuiMo, SPZhongLiHuiMo, SPDiFangHuiMo, SPYouFangHuiMo, PeopleDiFangWurang, SPDiFangWuRang,
         PeopleYouFangJingHua, SPYouFangJingHua, NormalKill, TwoEvenKill, ThreeEvenKill, FourEvenKill, FiveEvenKill,
         EvenKill)
  bool IsInit = false;
  void Init();  // all of them, once
  void InitMoveSpeed();
  void InitHuiMo();
  void InitWurang();
  void InitJingHua();
  void InitEvenKill();
};

// A ready outfit: the first one of a new role, those of robots and of tutorials.
struct Hero {
  int ID = 0;
  int Type = 0;  // 3: for robots
  int Sex = 0;
  std::string equip;
  int Emboitement = 0, ModelID = 0;
  std::string name;
  int WeaponId = 0, TireId = 0, ClothId = 0, ShoesId = 0, Pendant = 0;
  FIELDS(ID, Type, Sex, equip, Emboitement, ModelID, name, WeaponId, TireId, ClothId, ShoesId, Pendant)
  bool IsInit = false;
  void Init();
};
class HeroList : public KeyedTable<Hero, &Hero::ID> {};

struct MonsterData {
  int ID = 0;
  std::string Name;
  int Tpye = 0, Level = 0, Hp = 0;
  int Camp = 1;  // 1 hostile, 3 can't be hit
  int MoveSpeed = 0, DamageType = 0;
  int ViewType = 0;  // 2: loses who hides in ink
  int ViewAngle = 0, ViewRange = 0, Vigilance = 0, AttackRange = 0, Rotationalspeed = 0;
  int FriendAreaMoveMarkUp = 0, EnemyAreaMoveMarkDown = 0;  // ten-thousandths of the speed
  int CanPaint = 0, HPRecover = 0, GunDataID = 0, RebirthTime = 0, IconID = 0;
  int IfDropCoin = 0, DropCoinMin = 0, DropCoinMax = 0, MonsterModel = 0;
  FIELDS_CLOSED(ID, Name, Tpye, Level, Hp, Camp, MoveSpeed, DamageType, ViewType, ViewAngle, ViewRange, Vigilance,
                AttackRange, Rotationalspeed, FriendAreaMoveMarkUp, EnemyAreaMoveMarkDown, CanPaint, HPRecover,
                GunDataID, RebirthTime, IconID, IfDropCoin, DropCoinMin, DropCoinMax, MonsterModel)
};
class MonsterDataList : public KeyedTable<MonsterData, &MonsterData::ID> {};

// Somebody or something on the square of the city.
struct NPCData {
  int ID = 0, MapID = 0;
  std::string Name, Def;  // Def: the model
  float CoordX = 0, CoordY = 0, CoordZ = 0, Angle = 0, Scale = 1;
  std::string Desc;
  int Type = 0, SoundID = 0, Inure = 0;
  FIELDS(ID, MapID, Name, Def, CoordX, CoordY, CoordZ, Angle, Scale, Desc, Type, SoundID, Inure)
};
class NPCDataList : public KeyedTable<NPCData, &NPCData::ID> {};
