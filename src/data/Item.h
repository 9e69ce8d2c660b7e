// Everything a player can own: weapons, outfits, voices, cards, potions, chips, and the currencies themselves.
#pragma once

#include <string>
#include <vector>

#include "data/KeyedTable.h"
#include "engine/base/names.h"

ENUM(TbItemType, 装备 = 1, 道具 = 2, 货币 = 3)
ENUM(TbItemSubType1, None = 0, 武器 = 101, 头饰 = 102, 上衣 = 103, 鞋子 = 104, 背饰 = 105, 套装 = 106, 战斗语音 = 107,
     足迹 = 108, 交互动作 = 109, 称号 = 111, 护甲 = 120, 特殊 = 201, 经验卡 = 202, 金币卡 = 203, 能量药剂 = 204,
     复活铭牌 = 205, 机甲本体 = 401, 药包 = 501, 手雷 = 502, 机甲部件 = 503, 头盔 = 601, 背包 = 602)
ENUM(TbItemSubType2, None = 0, 机枪 = 10101, 狙击枪 = 10102, 刷子 = 10103, 泡泡枪 = 10104, 加特林 = 10105,
     榴弹枪 = 10106, 毛笔 = 10107, 男士帽子 = 10201, 女性帽子 = 10202, 男士衣服 = 10301, 女性衣服 = 10302,
     男士鞋子 = 10401, 女性鞋子 = 10402, 男性背包 = 10501, 女性背包 = 10502, 通用背包 = 10503, 男性套装 = 10601,
     女性套装 = 10602, 进攻语音 = 10701, 防守语音 = 10702, 嘲讽语音 = 10703, 单人交互 = 10901, 多人交互 = 10902,
     男性称号 = 11101, 女性称号 = 11102, 通用称号 = 11103, 道具 = 20101, 礼包 = 20102, 经验卡持续场次 = 20201,
     经验卡持续时间 = 20202, 胜利经验卡持续场次 = 20203, 好友经验卡持续场次 = 20204, 金币卡持续场次 = 20301,
     金币卡持续时间 = 20302, 胜利金币卡持续场次 = 20303, 好友金币卡持续场次 = 20304, 重袭者 = 40101, 劫掠者 = 40102,
     守护者 = 40103, 重袭者部件 = 50301, 劫掠者部件 = 50302, 守护者部件 = 50303, 大逃杀药包 = 50101, 大逃杀手雷 = 50201,
     大逃杀头盔 = 60101, 大逃杀背包 = 60201)
ENUM(GameSex, Boy = 1, Girl = 2, 通用 = 3)
// Items with names of their own.
ENUM(Item_ID, 金币 = 1, 钻石 = 2, 胜点 = 3, 徽章经验 = 4, 线索天桥通道 = 7, 线索城市广场, 线索大滑板场, 线索海峡大桥,
     线索马里塔, 线索码头仓库, 线索小镇北站, 线索空军机场, 线索地下通道, 线索水上乐园, 勋章 = 18, 除虫剂 = 19,
     复活牌 = 21001, Bingo球 = 70001, 军备锤 = 70002, 阵营战道具 = 70004, 改名卡道具 = 70031, 军备镰刀 = 71009,
     贡献度 = 999999)

// One price for renewing an item.
struct PrizeData {
  int priceid = 0;  // 1 gold, 2 diamonds, else the item that is paid with
  int price = 0;
  int time = 0;  // days; -1 for ever
  int number = 0;
};

// An animation and its effects: one participant's part of an interaction.
struct JHNameAndEff {
  std::string JHName;
  std::vector<int> JHEffs;
};

struct Item {
  int ID = 0;
  std::string Name, Desc;
  int Model = 0, Icon = 0;  // ids of art resources
  int Level = 0;            // stars
  int Color = 0;            // quality, 1 to 5
  int Type = 0, Subtype1 = 0, Subtype2 = 0;
  int Sex = 0;
  float Speed1 = 0, Speed2 = 0;  // factors of the holder's speed: while not attacking, while attacking
  int AttackSpeed = 0, InkCost = 0, CoatingArea = 0;  // ratings of a weapon, out of 100
  std::string Effect;                                 // read by Init into the next members
  int renewtype = 0;                                  // 1 can be renewed, 2 can't, and says why
  std::string renewprices, RCAction;
  int Pickup = 0;
  int Emboitement = 0;  // the outfit set of a suit
  std::string Skills;
  int Weight = 0, DTSlv = 0;
  int AdditionType = 0;
  int Addition = 0;         // percent
  float AdditionRatio = 0;  // energy of a potion
  int AdditionParam = 0;    // duration of a card, durability of armour
  int FuncNo = 0, FuncParam = 0;
  int SkillID1 = 0;  // attack
  int SkillID2 = 0;  // active
  int SkillID3 = 0;  // grenade
  int SkillID4 = 0;  // second attack
  int SkillID5 = 0;  // passive
  int Mass = 0, PickLevel = 0;
  float CD = 0;
  int RuneType = 0, SalePrice = 0;
  FIELDS(ID, Name, Desc, Model, Icon, Level, Color, Type, Subtype1, Subtype2, Sex, Speed1, Speed2, AttackSpeed, InkCost,
         CoatingArea, Effect, renewtype, renewprices, RCAction, Pickup, Emboitement, Skills, Weight, DTSlv,
         AdditionType, Addition, AdditionRatio, AdditionParam, FuncNo, FuncParam, SkillID1, SkillID2, SkillID3,
         SkillID4, SkillID5, Mass, PickLevel, CD, RuneType, SalePrice)

  std::vector<PrizeData> RenewPriceDataList;
  std::vector<JHNameAndEff> JHNameEffs;  // by participant
  float RescueTime = 0;                  // seconds, of a revive nameplate
  int RCSortIdx = 0;                     // scratch key of the entrance display

  void Init();
  void InitFunc();
  void InitSkillID();
  void InitJHAnimation();
  void GetJHAnimation();
  void InitRenewPrize();
  bool Is(TbItemSubType1 kind) const { return Subtype1 == static_cast<int>(kind); }

  static Item* GetItemByID(int id);  // null when there is none
  std::string GetModelUrl() const;   // empty when the model is unknown
};
class ItemList : public KeyedTable<Item, &Item::ID> {};

// An outfit set: what a suit puts on. 0 leaves the part that is worn.
struct Emboitement {
  int ID = 0;
  std::string IdList;
  FIELDS_CLOSED(ID, IdList)
  int Hat = 0, Clothes = 0, Shoes = 0, Bag = 0;
  void InitEquip();
};
class EmboitementList : public KeyedTable<Emboitement, &Emboitement::ID> {};

// The contents of a gift box: three lists that belong together.
struct GiftBag {
  int ID = 0, Type = 0, Selectquantity = 0, identical = 0;
  std::string itemId, Number, Time, probability;
  FIELDS_CLOSED(ID, Type, Selectquantity, identical, itemId, Number, Time, probability)
};
class GiftBagList : public KeyedTable<GiftBag, &GiftBag::ID> {};

struct GoldShop {
  int ID = 0;
  std::string Name;
  int ItemPara = 0, Num = 0, Price = 0;
  FIELDS_CLOSED(ID, Name, ItemPara, Num, Price)
};
class GoldShopList : public KeyedTable<GoldShop, &GoldShop::ID> {};

struct ItemAttribute {
  int ID = 0;
  std::string Des, Name;
  int Type = 0;
  std::string Value;  // by star level
  FIELDS_CLOSED(ID, Des, Name, Type, Value)
};
class ItemAttributeList : public KeyedTable<ItemAttribute, &ItemAttribute::ID> {};
