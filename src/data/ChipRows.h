// Chips: their values, slots and pages; recasting; talents; numbered parameters.
#pragma once

#include <string>

#include "data/KeyedTable.h"

// Describes table rows for chips, talents and numbered settings, and pairs most of them with a
// KeyedTable that finds a row by its ID. The field list in each struct names the columns that are
// read. InnateLevel is the exception among the keys: its table goes by a text made from two
// columns, which has to be built before the row is added. The two page structs have no table,
// since they are held in lists inside a role's chip page.
struct Amplifier {
  int ID = 0, Type = 0;
  float Neb = 0;
  std::string Name;
  FIELDS_CLOSED(ID, Type, Neb, Name)
};
class amplifierList : public KeyedTable<Amplifier, &Amplifier::ID> {};

struct Amplifierproperties {
  int ID = 0;
  std::string EvaH;
  FIELDS_CLOSED(ID, EvaH)
};
class amplifierpropertiesList : public KeyedTable<Amplifierproperties, &Amplifierproperties::ID> {};

// An ID is looked up together with RuneType: GetRuneOpenInfo walks the rows and wants both to
// match.
struct RuneOpenInfo {
  int ID = 0, Runeorder = 0, RuneType = 0;
  std::string MosaicType;
  int OpenLv = 0, PriceType = 0, PriceNum = 0;
  FIELDS_CLOSED(ID, Runeorder, RuneType, MosaicType, OpenLv, PriceType, PriceNum)
};
class RuneopeninfoList : public KeyedTable<RuneOpenInfo, &RuneOpenInfo::ID> {};

// The asset with these rows may be missing, which leaves the table empty and isn't a fault.
struct RunePageOpenInfo {
  int ID = 0, SweetPage = 0, PriceNum = 0;
  FIELDS_CLOSED(ID, SweetPage, PriceNum)
};
class RunepageopeninfoList : public KeyedTable<RunePageOpenInfo, &RunePageOpenInfo::ID> {};

// A slot of a role's chip page, and a chip held for it.
struct RunePageRuneInfo {
  int ID = 0, RunePageID = 0, RuneID = 0, Order = 0, Open = 0, Type = 0, Loc = 0;
  FIELDS_CLOSED(ID, RunePageID, RuneID, Order, Open, Type, Loc)
};
struct RunePageRuneItem {
  int ID = 0, RunePageID = 0, RuneID = 0, Num = 0;
  FIELDS_CLOSED(ID, RunePageID, RuneID, Num)
};

struct RecastNeed {
  int ID = 0, Type = 0, Star = 0, ItemId = 0, ItemNum = 0, Gold = 0, GoldNum = 0;
  FIELDS_CLOSED(ID, Type, Star, ItemId, ItemNum, Gold, GoldNum)
};
class RecastNeedList : public KeyedTable<RecastNeed, &RecastNeed::ID> {};

struct Innate {
  int ID = 0, Icon = 0;
  std::string Name, Desc;
  // Level is the role level that opens the talent. The level to which a role has raised it is in
  // CharacterInnate.
  int Level = 0, ParentPosition = 0;
  FIELDS_CLOSED(ID, Icon, Name, Desc, Level, ParentPosition)
};
class InnateList : public KeyedTable<Innate, &Innate::ID> {};

struct InnateLevel {
  int ID = 0, InnateID = 0, TalentLevel = 0;
  // Paramnum may hold several numbers with commas between them. CharacterService::Percent takes
  // the last one times 100, so "0.1,0.25" counts as 25.
  std::string Param, Paramnum;
  int NeedEnergy = 0, NeedMoney = 0;
  FIELDS_CLOSED(ID, InnateID, TalentLevel, Param, Paramnum, NeedEnergy, NeedMoney)
  std::string Key;  // talent and level: "12_3"
  // Has to run before the row goes into its table, which files it under Key. Key is left out of
  // the field list because it is derived and no column holds it.
  void Init() { Key = Format("{}_{}", InnateID, TalentLevel); }
};
class InnateLevelList : public KeyedTable<InnateLevel, &InnateLevel::Key> {};

// Rows of tb_rune_draw have this form.
struct ParameterConfig {
  int ID = 0, Type = 0, Value = 0;
  std::string Des;
  FIELDS_CLOSED(ID, Type, Value, Des)
};
class NDJOpenList : public KeyedTable<ParameterConfig, &ParameterConfig::ID> {};

// Unlike most chip tables, the asset with these rows is required: loading stops if it is missing.
struct RaidStarCondition {
  int ID = 0, ConditionType = 0;
  std::string ConditionDes;
  int Parameter01 = 0, Parameter02 = 0, RewardCount = 0;
  FIELDS_CLOSED(ID, ConditionType, ConditionDes, Parameter01, Parameter02, RewardCount)
};
class RaidStarList : public KeyedTable<RaidStarCondition, &RaidStarCondition::ID> {};

struct Combination {
  int ID = 0, FirstArmsID = 0, SecondArmsID = 0, Inure = 0, Effect = 0;
  FIELDS(ID, FirstArmsID, SecondArmsID, Inure, Effect)
};
class CombinationList : public KeyedTable<Combination, &Combination::ID> {};
