// What a character owns and has done. The servers keep more of it than the client reads.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/ChipRows.h"
#include "data/KeyedTable.h"
#include "engine/base/maths.h"

struct CharacterItem {
  int ID = 0;  // index of the battle-royale item
  int CharacterID = 0;
  int ItemID = 0, Qty = 0;
  int Wear = 0, WearNumber = 0;
  std::string GetItemTime;
  int64_t ResidueTime = 0;
  std::string ItemOutTime;
  int ActiveSkill = 0, GrenadeSkill = 0, MainAtbID = 0, OtherAtbID = 0, RuneItemID = 0;
  float RuneAttValue = 0;
  FIELDS_CLOSED(ID, CharacterID, ItemID, Qty, Wear, WearNumber, GetItemTime, ResidueTime, ItemOutTime, ActiveSkill,
                GrenadeSkill, MainAtbID, OtherAtbID, RuneItemID, RuneAttValue)
  bool operator==(const CharacterItem&) const = default;
};

struct CharacterEquip {
  int ID = 0;
  int CharacterID = 0;
  int EquipID = 0;
  int Type = 0;  // 0 suit, 1 weapon, 2 headband, 3 clothes, 4 shoes, 8 pendant
  int IsEquip = 0;
  int EquipValue = 0;  // durability in percent
  FIELDS_CLOSED(ID, CharacterID, EquipID, Type, IsEquip, EquipValue)
};

// An item on the ground, in a box or with a player. The starting items have the negative seat number as index.
struct DTSItem {
  int16_t Index = 0;
  Vec3 Point{0};
  int ItemId = 0;
  bool Effect = false;  // in play
  uint8_t HP = 0, MaxHP = 0;
  uint8_t Holder = 0;  // seat; 0: nobody
  bool Equiped = false;
  int ItemType = 0, ItemType1 = 0;
  int16_t Boxid = 0;
  FIELDS(Index, Point, ItemId, Effect, HP, MaxHP, Holder, Equiped, ItemType, ItemType1, Boxid)
};

struct CharacterRunePage {
  int ID = 0, CharacterID = 0, Page = 0;
  std::string PageName;
  int Lock = 0;  // 1: unlocked
  int Grade = 0, IsUser = 0;
  std::vector<RunePageRuneInfo> RunePageRuneInfoList;
  std::vector<RunePageRuneItem> RunePageRuneItemList;
  FIELDS_CLOSED(ID, CharacterID, Page, PageName, Lock, Grade, IsUser, RunePageRuneInfoList, RunePageRuneItemList)
};

struct CharacterRune {
  int ID = 0, CharacterID = 0, ChaItemID = 0, RuneID = 0, Type = 0, Loc = 0;
  float ProValue = 0;
  FIELDS_CLOSED(ID, CharacterID, ChaItemID, RuneID, Type, Loc, ProValue)
};

struct CharacterConfigInfo {
  int ID = 0, CharacterID = 0;
  std::string NoRefreshPro, RefreshPro;
  FIELDS_CLOSED(ID, CharacterID, NoRefreshPro, RefreshPro)
};

struct CharacterInnate {
  int ID = 0, CharacterID = 0, InnateID = 0, Level = 0;
  FIELDS_CLOSED(ID, CharacterID, InnateID, Level)
};

// A counter of the character.
struct CharacterProperty {
  int ID = 0, CharacterID = 0, Name = 0;
  std::string Value, Param, OperateTime;
  FIELDS_CLOSED(ID, CharacterID, Name, Value, Param, OperateTime)
};

// News of him, such as visits.
struct CharacterEvent {
  int ID = 0, CharacterID = 0, SourceID = 0, TargetID = 0;
  std::string Desc;
  int Type = 0, Read = 0;
  std::string DelTime;
  FIELDS_CLOSED(ID, CharacterID, SourceID, TargetID, Desc, Type, Read, DelTime)
};

// How often he has fought a level.
struct CharacterGveFight {
  int ID = 0, CharacterID = 0, GveFubenID = 0, FightNum = 0;
  std::string OperateTime;
  FIELDS_CLOSED(ID, CharacterID, GveFubenID, FightNum, OperateTime)
};

struct CharacterTask {
  int ID = 0, CharacterID = 0, TaskBase = 0, Value = 0, IsReceive = 0;
  std::string OperateTime;
  FIELDS_CLOSED(ID, CharacterID, TaskBase, Value, IsReceive, OperateTime)
};

struct LdTaskBase {
  int ID = 0;
  std::string Desc, Icon;
  int Type = 0, ConditionValue = 0;
  std::string TypeReward, Param1;
  FIELDS_CLOSED(ID, Desc, Icon, Type, ConditionValue, TypeReward, Param1)
};
class LdTaskList : public KeyedTable<LdTaskBase, &LdTaskBase::ID> {};

// Of brawls
struct CharacterLdTask {
  int ID = 0, CharacterID = 0;
  ::LdTaskBase LdTaskBase;
  int Value = 0, IsReceive = 0;
  std::string OperateTime;
  FIELDS_CLOSED(ID, CharacterID, LdTaskBase, Value, IsReceive, OperateTime)
};

struct CharacterPetKill {
  int ID = 0, PetID = 0, SkillID = 0, Type = 0, SkillGrade = 0, IsUse = 0;
  FIELDS_CLOSED(ID, PetID, SkillID, Type, SkillGrade, IsUse)
};

struct CharacterPictureFrame {
  int ID = 0, CharacterID = 0, PictureFrameID = 0, Resource = 0;
  FIELDS_CLOSED(ID, CharacterID, PictureFrameID, Resource)
};
