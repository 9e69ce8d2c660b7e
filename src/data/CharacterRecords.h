// What a character owns and wears in battle royale, and its chip pages.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/ChipRows.h"
#include "engine/base/maths.h"

struct CharacterItem {
  int ID = 0;  // index of the battle-royale item
  int CharacterID = 0;
  int ItemID = 0, Qty = 0;
  float RuneAttValue = 0;
  bool operator==(const CharacterItem&) const = default;
};

struct CharacterEquip {
  int ID = 0;
  int CharacterID = 0;
  int EquipID = 0;
  int Type = 0;  // 0 suit, 1 weapon, 2 headband, 3 clothes, 4 shoes, 8 pendant
  int IsEquip = 0;
  int EquipValue = 0;  // durability in percent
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
};

struct CharacterRunePage {
  int ID = 0, Page = 0;
  std::string PageName;
  int Lock = 0;  // 1: unlocked
  std::vector<RunePageRuneInfo> RunePageRuneInfoList;
  std::vector<RunePageRuneItem> RunePageRuneItemList;
};

struct CharacterRune {
  int RuneID = 0;
  float ProValue = 0;
};

struct CharacterConfigInfo {
  std::string RefreshPro;
};

struct CharacterInnate {
  int ID = 0, InnateID = 0, Level = 0;
};

// A counter of the character.
struct CharacterProperty {
  std::string Value, Param, OperateTime;
};
