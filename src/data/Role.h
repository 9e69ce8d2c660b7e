// The logged-in player: profile, money, belongings, friends, progress.
#pragma once

#include <deque>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/ChatInfo.h"
#include "data/CharacterRecords.h"
#include "data/CommonActivityData.h"
#include "data/Outfit.h"
#include "engine/base/json.h"
#include "engine/base/own.h"

struct RoleInfo : WornParts {
  int roleId = 0;
  std::string name, icon;
  int level = 0, exp = 0;
  int sex = 0;  // 1 man, 2 woman
  int color = 0, eyeColor = 0;
  std::string guide;  // finished lobby tutorials, comma-separated; -1 turns them off
  std::string func;   // functions whose opening was announced
  int gm = 0, step = 0, stepScore = 0, stepExp = 0;
  std::string voices;  // battle voice lines, up to three, ";"-separated
  std::string Equipids;
  int emboitement = 0, upExp = 0, stepUpExp = 0;
  std::string bingo, bingoreward, bingoinfo, titleinfo, title;
  std::string JoinIds;
  int StraightNum = 0, LastRank = 0, LastStepRank = 0, LastGrade = 0, LastStep = 0;
  FIELDS(roleId, name, icon, level, exp, sex, color, eyeColor, guide, func, gm, step, stepScore, stepExp, voices,
         Equipids, emboitement, upExp, stepUpExp, bingo, bingoreward, bingoinfo, titleinfo, title, WeaponId, TireId,
         ClothId, ShoesId, PendantId, TaozhuangId, FootEffId, JoinIds, StraightNum, LastRank, LastStepRank, LastGrade,
         LastStep)

  void SetEquipids(std::string equip);
  // Whether a comma-separated list such as `guide` holds an id, or an entry such as "12f".
  static bool Holds(const std::string& list, int id) { return Holds(list, std::to_string(id)); }
  static bool Holds(const std::string& list, std::string_view entry);
  // From the login reply; keys are found whatever their case.
  static RoleInfo FromJson(const Json& info);
};

struct MonthCardData {
  bool isVip = false;
  int vipLevel = 0, exp = 0;
  void InitData(std::string_view text);
};

struct RoleSocial {
  int roleId = 0;
  int copper = 0, diamond = 0;
  int buy = 0;  // recharged in all, in tenths
  int vip = 0;
  std::string monthCard;    // of the season's badge: VIP flag, level, experience
  std::string hasBuyItems;  // recharge packs bought so far, each with ";"
  std::string rs;           // the other currencies: {"rs3":5}
  int LuanDouMoney = 0, LuckyMoney = 0, GiftCertificates = 0, EnergyShard = 0, TotalPayGold = 0, OfferPoint = 0,
      InnatePoint = 0;
  FIELDS(roleId, copper, diamond, buy, vip, monthCard, hasBuyItems, rs, LuanDouMoney, LuckyMoney, GiftCertificates,
         EnergyShard, TotalPayGold, OfferPoint, InnatePoint)
  Own<MonthCardData> CurMonthCard, LastMonthCard;

  void SetMonthCard(std::string text);
  int Amount(int currency) const;  // 1 gold, 2 diamonds, others from `rs`
  static RoleSocial FromJson(const Json& social);
};

// Values from before the latest change.
struct LastRoleInfo {
  int lastlevel = 0, lastexp = 0, laststep = 0, laststepExp = 0, lastupExp = 0, laststepUpExp = 0, lastMoney = 0,
      lastDiamond = 0;
  std::string lastCompleteAchieve;
  std::vector<int> showAchieveIds;                      // new achievements that the lobby has yet to announce
  void NoteCompleted(const std::string& achievements);  // those that the text before didn't list
};

struct RoleItem {
  int roleId = 0;
  int itemId = 0, num = 0;
  int wear = 0;  // 1: worn
  int64_t addtime = 0;
  int64_t expiretime = 0;  // Unix seconds on the server's clock; 0 or less: never
  FIELDS(roleId, itemId, num, wear, addtime, expiretime)
  bool Expired(int64_t now) const { return expiretime > 0 && expiretime < now; }
  bool operator==(const RoleItem& other) const { return itemId == other.itemId; }
};

enum class FriendStatus : int32_t { 申请好友 = 0, 好友 = 1, 黑名单 = 2, 陌生人 = 3, 删除好友 = 4 };

struct RoleFriend : WornParts {
  int FriendID = 0, Status = 0, camp = 0;
  std::string Msg, AppendTime;
  int MsgLogID = 0, MsgLogTp = 0;
  RoleBaseInfo baseinfo;
  std::string equip, info;
  FIELDS(FriendID, Status, camp, Msg, AppendTime, MsgLogID, MsgLogTp, baseinfo, WeaponId, ShoesId, TireId, ClothId,
         PendantId, TaozhuangId, equip, info)

  FriendStatus FStatus() const;
  void SetInfo(std::string text);
  void SetEquip(std::string text);
  static RoleFriend FromJson(const Json& entry);  // "id" or "roleId", "info", "equip", "status"
};

class Role {
 public:
  int roleId = 0, userId = 0, createtime = 0;
  Own<RoleInfo> roleInfo;  // both empty until the login reply
  Own<RoleSocial> roleSocial;
  // Counters by their keys on the server.
  Json roleConfig = Json::Of({}), ainfo = Json::Of({}), carnival = Json::Of({}), dayConfig = Json::Of({}),
       roleAchive = Json::Of({}), roleTask = Json::Of({}), roleDayTask = Json::Of({});
  Json ttask = Json::Of({}), tstask = Json::Of({});  // of the season's badge: weekly, of the season
  std::string roleActivity, treward, tctask;         // claimed rewards and tasks, comma-separated
  std::vector<RoleItem> roleItemList;
  std::deque<ChatInfo> roleChat;
  std::vector<RoleFriend> RoleFriends;
  LastRoleInfo lastRoleInfo;
  bool answersByName = false;                                // the server: requests such as "WearRune"
  int anumber = 0, astate = 0;                               // of the camp battle: edition and phase
  std::map<int, CommonActivityData> CommonActivityDataList;  // by activity
  std::map<int, CommonActivityData> LeevelMapDataList;       // by level
  std::vector<CharacterEvent> CharacterEventList;
  std::vector<CharacterTask> CharacterTaskList;
  std::vector<CharacterLdTask> CharacterLdTaskList;
  std::vector<CharacterRunePage> CharacterRunePageList;
  std::vector<CharacterConfigInfo> CharacterConfigInfoList;
  std::vector<CharacterItem> DTSCharacterItemList;
  std::vector<CharacterEquip> DTSCharacterEquipList;
  std::unordered_map<uint8_t, std::vector<CharacterEquip>> DTSAllPlayerEquip;  // by seat

  // From the login reply; parts that can't be read are left out and logged.
  static Own<Role> FromLogin(const Json& reply);
  // From a later one, in place: who holds a part of it goes on. The bag, friends, chat and running fights stay.
  void Refresh(const Json& reply);
  bool IsBlocked(int id) const;
  const RoleFriend* FindFriend(int id) const;
  const RoleItem* FindItem(int itemId) const;
  void AddChat(ChatInfo line);  // of fifty; tells open windows of it

  // Of the logged-in player; 1 and 0 before the login.
  static int Sex();
  static int OwnId();
};
