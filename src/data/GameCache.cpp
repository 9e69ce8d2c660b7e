/*
 * Holds the storage behind the client's global state: the data of the logged-in player, the tables
 * and a few tests on ids and run modes. What belongs to a login sits in one static record, and the
 * public members are references and constant pointers bound to its fields, so callers read and
 * write the record without knowing it. Ending the session overwrites that record in place, which
 * resets the fields together while the bindings stay valid. The tables lie outside it and survive
 * a logout.
 */
#include "data/GameCache.h"
#include "core/UnreadChat.h"

#include "data/ActivityRows.h"
#include "data/ArtResource.h"
#include "data/CharacterRecords.h"
#include "data/ChipRows.h"
#include "data/CombatRows.h"
#include "data/DTSRoomInfo.h"
#include "data/DtsRows.h"
#include "data/FunctionOpenData.h"
#include "data/Guild.h"
#include "data/GuildRows.h"
#include "data/Item.h"
#include "data/MapRows.h"
#include "data/RewardRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "data/ShopRows.h"
#include "data/Skill.h"
#include "data/TeamInfo.h"
#include "data/TextRows.h"
#include "engine/base/log.h"

// A field added here is reset by EndSession without further code, but it also needs a reference or
// pointer below to be reachable from outside. The initial values matter twice: at program start
// and after each logout.
static struct Session {
  Own<Role> role;
  Guild guild;
  RoomInfo room, guildTeam;
  TeamInfo team;
  DTSRoomInfo royale;
  std::vector<Json> mails, outTimeItem;
  int newMails = 0;
  bool isUnReadFriendMsg = false, isJoinRank = false;
  bool hasMail = false, isAllRead = false, isSigned = false;
  // Both start as true, so ending a session also arms them again for the next login.
  bool isNew = true, isFirstChat = true;
} session;
void GameCache::EndSession() {
  // Assigns into the same object instead of replacing it. MyGuild, MaiList and the other bindings
  // keep their addresses, so code that holds them sees the emptied values.
  session = {};
  // The unread mark and the four chat lists are stored outside the session record, so the
  // assignment above doesn't reach them and they are reset by hand.
  UnreadChat::waits = false;
  for (auto* const lines : {&ChatList, &voiceChatList, &ChatList2, &WillVoiceChatList}) lines->clear();
}
// The bindings must follow the definition of session, whose fields they name. They are bound once;
// a later assignment through one of them changes the session's field, not the binding.
Own<Role>& GameCache::GameUserInfo = session.role;
Guild* const GameCache::MyGuild = &session.guild;
RoomInfo* const GameCache::RoomInfo = &session.room;
RoomInfo* const GameCache::GuildTeam = &session.guildTeam;
TeamInfo* const GameCache::TeamInfos = &session.team;
DTSRoomInfo* const GameCache::DTSRoomInfos = &session.royale;
std::vector<Json>& GameCache::MaiList = session.mails;
std::vector<Json>& GameCache::outTimeItem = session.outTimeItem;
int& GameCache::newMailNum = session.newMails;
bool& GameCache::isUnReadFriendMsg = session.isUnReadFriendMsg;
bool& GameCache::isJoinRank = session.isJoinRank;
bool& GameCache::HaveMail = session.hasMail;
bool& GameCache::AllRead = session.isAllRead;
bool& GameCache::IsSign = session.isSigned;
bool& GameCache::isNewLogin = session.isNew;
bool& GameCache::IsFirstOpenChatUI = session.isFirstChat;

std::unordered_map<int16_t, DTSItem> GameCache::DTSItemList;

// The header only forward-declares the table classes, so the objects are defined here, where the
// row headers make the types complete. A new table needs its class line, its declaration and a
// definition here.
ItemList GameCache::Items;
EmboitementList GameCache::Emboitements;
SkillList GameCache::BaseSkills;
HeroList GameCache::HeroDatas;
std::vector<FightBaseData> GameCache::FightBaseList;
AttributeList GameCache::Attributes;
ShopList GameCache::Shops;
RaidStarList GameCache::RaidStar;
RulereadList GameCache::Ruleread;
MapPaintDataList GameCache::MapPaintDatas;
AchieveBaseList GameCache::AchieveBaseDatas;
ugcattbuiteList GameCache::ugcattbuites;
ugcelementList GameCache::ugcelements;
TrinketLvList GameCache::trinketLvList;
TrinketTaskList GameCache::trinketTaskList;
WeekendBattleList GameCache::weekendBattleList;
LuckyDrawList GameCache::luckyDraws;
DTSBombardmentTable GameCache::DTSBombardmentList;
FunctionOpenDataList GameCache::functionOpenDataList;
CombinationList GameCache::CombinationDatas;
GuideList GameCache::GuideDatas;
NewerGuiderList GameCache::NewerGuiderDatas;
BattlePatternList GameCache::BattlePatternDatas;
LevelMapDataTable GameCache::LevelMapDataList;
LevelMapTabDataTable GameCache::LevelMapTabDataList;
BingoRewardList GameCache::BingoReward;
GiftBagList GameCache::GiftBag;
RechargeList GameCache::Recharge;
LvExpList GameCache::LvExp;
RewardTable GameCache::Reward;
TipsList GameCache::Tips;
GameMapList GameCache::Map;
ArtResourceList GameCache::ArtResource;
MonsterDataList GameCache::MonsterDataLists;
TaskBaseList GameCache::TaskBase;
GuildJobList GameCache::GuildJobS;
GuildLevelList GameCache::GuildLevelS;
BuffList GameCache::buffs;
ConfigList GameCache::Config;
ActivityTimeList GameCache::actTimes;
ActivityConditionList GameCache::actConditions;
GoldShopList GameCache::GoldShopDatas;
VipList GameCache::Vipdatas;
GuiderList GameCache::GuiderDatas;
ItemAttributeList GameCache::ItemAttributes;
LiveRewardList GameCache::LiveRewards;
NPCDataList GameCache::NPCDatas;
ZhuchengGuiderDataList GameCache::ZhuchengGuiderDatas;
amplifierList GameCache::amplifiers;
amplifierpropertiesList GameCache::amplifierproperties;
SmashShopList GameCache::smashShops;
AchieveLevelList GameCache::achLevels;
WeekLoginRewardList GameCache::weekLoginRewards;
RuneopeninfoList GameCache::runeopeninfos;
RunepageopeninfoList GameCache::runepageopeninfos;
NDJOpenList GameCache::ndjopeninfos;
RecastNeedList GameCache::RecastNeedDatas;
SignRewardList GameCache::SignReward;
GradeRewardList GameCache::GradeReward;
UpGradeRewardList GameCache::UpGradeReward;
InnateList GameCache::Innate;
InnateLevelList GameCache::InnateLevel;

BuffRelationship GameCache::GetTwoBuffRelationship(int buffType1, int buffType2) {
  // Types count from 1, the matrix from 0: types 3 and 1 read row 2, column 0. Type 0 gives -1,
  // which becomes a huge size_t, so the one comparison with the size rejects it as well as types
  // that are too large.
  const size_t row = static_cast<size_t>(buffType1 - 1), column = static_cast<size_t>(buffType2 - 1);
  // The column is checked against its own row, so rows may differ in length. Before the matrix is
  // filled, each pair ends in the warning and counts as 共存.
  if (row < BuffMatrix.size() && column < BuffMatrix[row].size())
    return static_cast<BuffRelationship>(BuffMatrix[row][column]);
  LogWarning("No relationship of buff types {} and {}", buffType1, buffType2);
  return BuffRelationship::共存;
}

bool GameCache::IsSDK() { return runModel != RunModel::内部测试 && runModel != RunModel::对外测试; }
// Both ends belong to the range: -1 and -999999 are robots, 0 is not.
bool GameCache::IsRobot(int id) { return id >= MinRobotID && id <= MaxRobotID; }
// The upper end is excluded: -1000001 is a monster, while -1000000 is neither monster nor robot.
bool GameCache::IsMonster(int id) { return id >= MinMonsterID && id < MaxMonsterID; }
