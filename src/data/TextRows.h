// Texts for the player, and the steps of tutorials.
#pragma once

#include <string>

#include "data/KeyedTable.h"

struct Tips {
  int ID = 0;  // 1, 2, 3 ... without gaps
  std::string Content;
  int Inure = 0, Effect = 0;
  FIELDS(ID, Content, Inure, Effect)
};
class TipsList : public KeyedTable<Tips, &Tips::ID> {};

struct Ruleread {
  int ID = 0, Name = 0;
  int Type = 0;      // the FightStyle that it explains
  std::string Desc;  // "&" and "%" end its lines
  FIELDS_CLOSED(ID, Name, Type, Desc)
  std::string Text() const;           // as it is shown
  static std::string TextOf(int id);  // empty when there is no such row
};
class RulereadList : public KeyedTable<Ruleread, &Ruleread::ID> {};

// A step of the lobby's tutorials.
struct GuideData {
  int ID = 0, seriesId = 0;
  std::string triggerType;  // kind and parameter
  FIELDS(ID, seriesId, triggerType)
};
class GuideList : public KeyedTable<GuideData, &GuideData::ID> {};

// A step of the first fight.
struct NewerGuiderData {
  int ID = 0;
  std::string Name, Desc, Detail, ComponentName, GuiderPic, ScriptName;
  FIELDS(ID, Name, Desc, Detail, ComponentName, GuiderPic, ScriptName)
};
class NewerGuiderList : public KeyedTable<NewerGuiderData, &NewerGuiderData::ID> {};

// A hint over the fight's screen.
struct GuiderData {
  int ID = 0, IsForce = 0;
  std::string Desc, PosDesc, ArrowClickDescs, ScriptName, TriggerRule, TriggerPara;
  FIELDS(ID, IsForce, Desc, PosDesc, ArrowClickDescs, ScriptName, TriggerRule, TriggerPara)
};
class GuiderList : public KeyedTable<GuiderData, &GuiderData::ID> {};

// A card of the guide through levels against monsters.
struct PVEGuide {
  int ID = 0, Type = 0;
  std::string Name;
  int MapID = 0;
  int Icon = 0;  // art resource, 0 for none
  std::string Dec;
  FIELDS_CLOSED(ID, Type, Name, MapID, Icon, Dec)
};

// The inks of such a level, as "r,g,b".
struct PVEColor {
  int MapID = 0;
  std::string PlayerColorStr, MonsterColorStr;
  std::string OtherColorStr;  // of neutral things; none: white
  FIELDS_CLOSED(MapID, PlayerColorStr, MonsterColorStr, OtherColorStr)
};

struct ZhuchengGuiderData {
  int ID = 0;
  FIELDS(ID)
};
class ZhuchengGuiderDataList : public KeyedTable<ZhuchengGuiderData, &ZhuchengGuiderData::ID> {};
