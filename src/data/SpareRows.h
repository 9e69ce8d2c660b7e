// Rows whose tables the game doesn't have yet. Patch scripts know them, and may bring such tables.
#pragma once

#include <string>

#include "data/KeyedTable.h"

// Holds only text, int and float members, the kinds that TableUtil can fill from a cell, so none
// of its columns is passed over.
struct ItemBase {
  // The zeros matter: ParseData stops at the last cell of a line, so the members beyond a short
  // line keep these values.
  int ID = 0;
  std::string Name, Desc;
  int Model = 0, Icon = 0, Level = 0, Color = 0, Type = 0, Subtype1 = 0, Subtype2 = 0, Sex = 0;
  float Speed1 = 0, Speed2 = 0;
  int AttackSpeed = 0, InkCost = 0, CoatingArea = 0;
  std::string Effect;
  int Pickup = 0, Emboitement = 0;
  std::string Skills;
  // Cells are matched to members by their place in this list, not by name: cell 0 fills ID, cell
  // 11 fills Speed1. A name put in the middle shifts the columns after it, so the list and the
  // table must change together.
  FIELDS(ID, Name, Desc, Model, Icon, Level, Color, Type, Subtype1, Subtype2, Sex, Speed1, Speed2, AttackSpeed, InkCost,
         CoatingArea, Effect, Pickup, Emboitement, Skills)
};

// A part of names to choose from.
struct Name {
  int ID = 0;
  std::string Content;
  int Effect = 0;
  FIELDS(ID, Content, Effect)
};

// PetID is kept apart from ID, so rows of one PetID can differ in Star and Rank without sharing a
// key.
struct Pet {
  int ID = 0, PetID = 0;
  // Inside this struct, Name means this text and hides the row type Name above. The same goes for
  // the rows below that have such a member.
  std::string Name;
  // Rank is a whole number here but text in PetRank, so the two don't compare without a
  // conversion.
  int Model = 0, Star = 0, Rank = 0;
  FIELDS_CLOSED(ID, PetID, Name, Model, Star, Rank)
};

struct PetLevel {
  int ID = 0, Grade = 0, UpExp = 0;
  FIELDS_CLOSED(ID, Grade, UpExp)
};

struct PetRank {
  int ID = 0;
  std::string Rank;
  int Level = 0, Model = 0, Gold = 0;
  // Being text, the cell is copied as it stands, with no number check; whoever uses it has to
  // parse it.
  std::string Percent;
  int Number1 = 0, Param1 = 0, Number2 = 0, Param2 = 0, Number3 = 0, Param3 = 0, Number4 = 0, Param4 = 0;
  // Each Number is followed by its Param, so the four pairs take cells 6 to 13.
  FIELDS_CLOSED(ID, Rank, Level, Model, Gold, Percent, Number1, Param1, Number2, Param2, Number3, Param3, Number4,
                Param4)
};

struct Mail {
  int ID = 0;
  std::string Recipients;
  int Type = 0;
  std::string MailTitle, Sender, Content;
  int Rewards01 = 0, ExpirationTime = 0;
  std::string RewardsIcon;
  FIELDS_CLOSED(ID, Recipients, Type, MailTitle, Sender, Content, Rewards01, ExpirationTime, RewardsIcon)
};

// Two numbers, each with a text right behind it: Male before RewardsItem1, Female before
// RewardsItem2. ItemCount and Validity come once, after both.
struct MailRewards {
  int ID = 0, Male = 0;
  std::string RewardsItem1;
  int Female = 0;
  std::string RewardsItem2, ItemCount, Validity;
  FIELDS_CLOSED(ID, Male, RewardsItem1, Female, RewardsItem2, ItemCount, Validity)
};

struct MapDrop {
  int ID = 0, map = 0;
  std::string Name;
  int Type = 0, allorone = 0;
  // As texts, these cells may hold more than one value; loading leaves them unsplit and unchecked.
  std::string droprate, dropid, dropnum;
  FIELDS_CLOSED(ID, map, Name, Type, allorone, droprate, dropid, dropnum)
};

struct Pattern {
  int ID = 0, Week = 0;
  std::string Model;
  FIELDS_CLOSED(ID, Week, Model)
};

// Has no ID, so a KeyedTable of these needs another member as its key, such as Number.
struct GunData {
  int Number = 0, Speed = 0, Mass = 0, GunType = 0, RayHit = 0, GunEnum = 0, Width = 0;
  // Float cells may have commas between thousands, as FillMember drops them: "1,000.5" reads as
  // 1000.5. The int columns above get no such treatment.
  float Distance = 0, Guntime = 0, DyeingRadius = 0, DyeingScale = 0, BombRange = 0, Attack = 0, Blood = 0;
  FIELDS_CLOSED(Number, Speed, Mass, GunType, RayHit, GunEnum, Width, Distance, Guntime, DyeingRadius, DyeingScale,
                BombRange, Attack, Blood)
};

struct GVEMap {
  int ID = 0;
  std::string RaidName;
  int RaidTpye = 0;
  std::string MapDes;
  int RaidTime = 0, ChallengeMaxCount = 0, MaxPlayerCount = 0, ItemRefreshRule = 0, RuleParameter = 0, RefreshItem = 0,
      ChampionReward = 0, SecondReward = 0, ThirdReward = 0, MapID = 0, MapIcon = 0;
  FIELDS_CLOSED(ID, RaidName, RaidTpye, MapDes, RaidTime, ChallengeMaxCount, MaxPlayerCount, ItemRefreshRule,
                RuleParameter, RefreshItem, ChampionReward, SecondReward, ThirdReward, MapID, MapIcon)
};

// Raid and wave have members of their own, so one RaidID can recur with different waves while ID
// tells the rows apart.
struct GVEMonsterBron {
  int ID = 0, RaidID = 0, Wave = 0, MonsterBronType = 0, MonsterBorn = 0;
  // MonsterList stays one unsplit text: only a member that is a list of whole numbers gets its
  // pieces between ";" taken apart by ReadItem.
  std::string MonsterList, Tip, TipsTenSecLater;
  int ExpReward = 0, GoldReward = 0;
  FIELDS_CLOSED(ID, RaidID, Wave, MonsterBronType, MonsterBorn, MonsterList, Tip, TipsTenSecLater, ExpReward,
                GoldReward)
};

struct GVEReward {
  int ID = 0, RewardID = 0, RaidID = 0, RewardType = 0, RewardItemID = 0, RewardCount = 0, Validity = 0, CostJewel = 0,
      Probability = 0;
  FIELDS_CLOSED(ID, RewardID, RaidID, RewardType, RewardItemID, RewardCount, Validity, CostJewel, Probability)
};

struct GuildOfferInfo {
  int ID = 0, Type = 0, Price = 0, Num = 0, Guildliveness = 0, PersonalDevote = 0;
  FIELDS_CLOSED(ID, Type, Price, Num, Guildliveness, PersonalDevote)
};

struct GuildProfit {
  int ID = 0, WinCoinJ = 0, FailureDevoteJ = 0, WinCoinZ = 0, FailureDevoteZ = 0, Timecgold = 0;
  FIELDS_CLOSED(ID, WinCoinJ, FailureDevoteJ, WinCoinZ, FailureDevoteZ, Timecgold)
};

struct GuildReward {
  int ID = 0, Winliveness = 0, AllWinliveness = 0, Loseliveness = 0, AllLoseliveness = 0, Wave = 0;
  FIELDS_CLOSED(ID, Winliveness, AllWinliveness, Loseliveness, AllLoseliveness, Wave)
};

// Icon, ItemPara, Date and Price are texts here and whole numbers in GuildShopItem, which also
// puts Icon before Desc. A line written for one doesn't fit the other.
struct GuildShop {
  int ID = 0, ShopType = 0;
  std::string Name, Desc, Icon, ItemPara;
  int Sex = 0;
  std::string Date, Price, RegisterDate, ClosingTime;
  FIELDS_CLOSED(ID, ShopType, Name, Desc, Icon, ItemPara, Sex, Date, Price, RegisterDate, ClosingTime)
};

struct GuildShopItem {
  int ID = 0, Type = 0;
  std::string Name;
  int Icon = 0;
  std::string Desc;
  int ItemPara = 0, Sex = 0, Date = 0, Price = 0;
  // Loading checks neither that these are dates nor that one comes before the other.
  std::string RegisterDate, ClosingTime;
  FIELDS_CLOSED(ID, Type, Name, Icon, Desc, ItemPara, Sex, Date, Price, RegisterDate, ClosingTime)
};

struct GuildUpGradeInfo {
  int ID = 0, Num = 0, EXP = 0, Vicecaptain = 0;
  // Four pairs, EXPplus before Goldplus each time, the first pair without a digit. They fill cells
  // 4 to 11.
  float EXPplus = 0, Goldplus = 0, EXPplus2 = 0, Goldplus2 = 0, EXPplus3 = 0, Goldplus3 = 0, EXPplus4 = 0,
        Goldplus4 = 0;
  FIELDS_CLOSED(ID, Num, EXP, Vicecaptain, EXPplus, Goldplus, EXPplus2, Goldplus2, EXPplus3, Goldplus3, EXPplus4,
                Goldplus4)
};

struct Nsjjl {
  int ID = 0, Win = 0;
  std::string Name, Begin, End, Reward1, Rewardnumber;
  int RewardTime1 = 0;
  std::string Reward2, Rewardnumber2;
  int RewardTime2 = 0, Gender = 0;
  // Two groups of reward, number and time: cells 5 to 7, then 8 to 10. The first group's number is
  // the one without a digit.
  FIELDS_CLOSED(ID, Win, Name, Begin, End, Reward1, Rewardnumber, RewardTime1, Reward2, Rewardnumber2, RewardTime2,
                Gender)
};
// A type of its own, not an alias. It adds no members, and its key is the row's ID.
class NsjjlList : public KeyedTable<Nsjjl, &Nsjjl::ID> {};

struct Amplifierreinforcement {
  int ID = 0;
  // Nothing here fixes the scale: 0.5 and 50 both load as they are.
  float Probability = 0;
  FIELDS_CLOSED(ID, Probability)
};

struct Amplifiersynthesis {
  int ID = 0, Color = 0;
  float Probability = 0;
  FIELDS_CLOSED(ID, Color, Probability)
};

struct SystemNotice {
  int ID = 0;
  std::string Name, Content, StartTime, EndTime;
  int Interval = 0, Type = 0;
  std::string AppendTime, ModifyTime;
  int Inure = 0, Effect = 0;
  std::string ServerFlag;
  FIELDS(ID, Name, Content, StartTime, EndTime, Interval, Type, AppendTime, ModifyTime, Inure, Effect, ServerFlag)
};

struct PictureFrame {
  int ID = 0;
  std::string Name;
  int Rank = 0;
  std::string Call;
  int Resource = 0;
  FIELDS_CLOSED(ID, Name, Rank, Call, Resource)
};

struct Sjk {
  int ID = 0;
  std::string Name, Reward;
  int Read = 0;
  // Probability is text here, a float in the two Amplifier rows and an int in GVEReward. Code that
  // handles several row types can't count on one type for the name.
  std::string Probability, Rewardnumber, RewardTime;
  int Gender = 0;
  std::string Icon;
  FIELDS_CLOSED(ID, Name, Reward, Read, Probability, Rewardnumber, RewardTime, Gender, Icon)
};

struct AchieveShop {
  int ID = 0, Week = 0;
  std::string ItemID;
  int Date = 0, Price = 0, Grade = 0, Step = 0;
  FIELDS_CLOSED(ID, Week, ItemID, Date, Price, Grade, Step)
};
class AchieveShopList : public KeyedTable<AchieveShop, &AchieveShop::ID> {};

struct WeekSignReward {
  int ID = 0, Weeks = 0, Days = 0, Type = 0;
  // Text here, with a whole number as Param2; in ActivityBox both are texts.
  std::string Param1;
  int Param2 = 0, Itemdays = 0;
  FIELDS_CLOSED(ID, Weeks, Days, Type, Param1, Param2, Itemdays)
};

struct StraightReward {
  int ID = 0;
  // A sixth value needs both a member and a place in the list below, since cells beyond the last
  // field are ignored.
  float Win1 = 0, Win2 = 0, Win3 = 0, Win4 = 0, Win5 = 0;
  FIELDS_CLOSED(ID, Win1, Win2, Win3, Win4, Win5)
};

struct ActivityBox {
  int ID = 0;
  std::string Param1, Param2, Itemdays;
  FIELDS_CLOSED(ID, Param1, Param2, Itemdays)
};

struct BombData {
  // Number comes first in place of an ID, as in GunData. Distance is a whole number here but a
  // float there.
  int Number = 0, Speed = 0;
  float Time = 0;
  int Distance = 0;
  float DyeingRadius = 0;
  int TrueAttack = 0;
  float Dyeingicon = 0, DyeingScale = 0, KeepTime = 0, Reduction = 0;
  FIELDS_CLOSED(Number, Speed, Time, Distance, DyeingRadius, TrueAttack, Dyeingicon, DyeingScale, KeepTime, Reduction)
};

// By what is hit.
struct Attack {
  // In GunData and PetSkillLevel, Attack is a number that hides this type.
  int ID = 0;
  float Head = 0, Hand = 0, Body = 0, Leg = 0;
  FIELDS_CLOSED(ID, Head, Hand, Body, Leg)
};

struct PetSkill {
  int ID = 0, Icon = 0;
  std::string Name;
  int FuncNo = 0, FuncParam = 0, Skill = 0;
  std::string Desc, DetDesc;
  int OpenGrade = 0, MaxGrade = 0, OpenLast = 0;
  FIELDS_CLOSED(ID, Icon, Name, FuncNo, FuncParam, Skill, Desc, DetDesc, OpenGrade, MaxGrade, OpenLast)
};

struct PetSkillLevel {
  int ID = 0, Type = 0;
  std::string Name;
  int TopLevel = 0, PresentLv = 0, Skill = 0, Gold = 0, Attack = 0, Delpetedown = 0, ThrowDistance = 0;
  float ContinueTime = 0, Respond = 0;
  FIELDS_CLOSED(ID, Type, Name, TopLevel, PresentLv, Skill, Gold, Attack, Delpetedown, ThrowDistance, ContinueTime,
                Respond)
};

// The New Year's wheel, its exchange and its tasks.
struct Xndzl {
  int ID = 0;
  std::string Name, Begin, End;
  int Reward = 0, Rewardnumber = 0, Res = 0, ResNumber = 0;
  FIELDS_CLOSED(ID, Name, Begin, End, Reward, Rewardnumber, Res, ResNumber)
};
class XndzlList : public KeyedTable<Xndzl, &Xndzl::ID> {};

struct Xnlj {
  int ID = 0;
  // Reward is text here, while Xndzl and Xnzdrw have a whole number under that name.
  std::string Name, Begin, End, Reward;
  int RewardType = 0, Rewardnumber = 0, RewardTime = 0, Gender = 0, Times = 0, Res = 0, ResNumber = 0;
  FIELDS_CLOSED(ID, Name, Begin, End, Reward, RewardType, Rewardnumber, RewardTime, Gender, Times, Res, ResNumber)
};
class XnljList : public KeyedTable<Xnlj, &Xnlj::ID> {};

struct Xnzdrw {
  int ID = 0;
  std::string Name, Begin, End;
  int Condition = 0, ConditionNumber = 0, Reward = 0, Rewardnumber = 0;
  FIELDS_CLOSED(ID, Name, Begin, End, Condition, ConditionNumber, Reward, Rewardnumber)
};
class XnzdrwList : public KeyedTable<Xnzdrw, &Xnzdrw::ID> {};

struct MapItemPosition {
  int ID = 0;
  // Three columns because no single cell can fill a Vec3; GetPos joins them anew at each call.
  float Pos_x = 0, Pos_y = 0, Pos_z = 0;
  int Inure = 0;
  FIELDS(ID, Pos_x, Pos_y, Pos_z, Inure)
  Vec3 GetPos() const { return {Pos_x, Pos_y, Pos_z}; }
};

// What fighters of battle royales would start from.
struct DTSFightBaseData {
  int ID = 0;
  float ZhongliMoveSp = 0, DifangMoveSp = 0, YoufangMoveSp = 0, MoyuZhongliMoveSp = 0, MoyuDiFangMoveSp = 0,
        MoyuYouFangMoveSp = 0;
  int WaterMaxValue = 0;
  float DeadMoveSp = 0, SPYouFangHuiMo = 0, PeopleDiFangWurang = 0, SPDiFangWuRang = 0, Basichealth = 0,
        Basedonphysical = 0, Diecut = 0, ReviveCD = 0;
  int Deathcap = 0, ResurgenceHP = 0;
  // The whole numbers stand apart among the floats: WaterMaxValue in cell 7, Deathcap and
  // ResurgenceHP in cells 16 and 17.
  FIELDS(ID, ZhongliMoveSp, DifangMoveSp, YoufangMoveSp, MoyuZhongliMoveSp, MoyuDiFangMoveSp, MoyuYouFangMoveSp,
         WaterMaxValue, DeadMoveSp, SPYouFangHuiMo, PeopleDiFangWurang, SPDiFangWuRang, Basichealth, Basedonphysical,
         Diecut, ReviveCD, Deathcap, ResurgenceHP)
};

struct PointDesign {
  int ID = 0;
  float Posx = 0, Posy = 0, Posz = 0;
  Vec3 Point{0};  // tables can't set it
  // Point is listed although FillMember passes over its kind: a fifth cell changes nothing, and
  // Posx, Posy and Posz don't reach Point by themselves.
  FIELDS(ID, Posx, Posy, Posz, Point)
};
class PointDesignList : public KeyedTable<PointDesign, &PointDesign::ID> {};
