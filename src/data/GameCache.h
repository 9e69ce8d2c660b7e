// The process-wide state of the client: read everywhere, written on the main thread only. Nothing here is reset as a
// whole, apart from the session. It names types without including them: who uses a table or a record includes its
// header.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/ChatCache.h"
#include "core/GameEnums.h"
#include "data/FightCache.h"
#include "engine/base/event.h"
#include "engine/base/own.h"
#include "engine/base/ref.h"

class AchieveBaseList;
class AchieveLevelList;
class ActivityConditionList;
class ActivityTimeList;
class amplifierList;
class amplifierpropertiesList;
class ArtResourceList;
class AttributeList;
class BattlePatternList;
class BingoRewardList;
class BuffList;
class Bundle;
class Camera;
class Canvas;
class CombinationList;
class ConfigList;
class DTSBombardmentTable;
class DTSRoomInfo;
class EmboitementList;
class FunctionOpenDataList;
class GameMapList;
class GiftBagList;
class GoldShopList;
class GradeRewardList;
class Guild;
class GuildJobList;
class GuildLevelList;
class GuideList;
class GuiderList;
class HeroList;
class InnateLevelList;
class InnateList;
class ItemAttributeList;
class ItemList;
class Json;
class LevelMapDataTable;
class LevelMapTabDataTable;
class LiveRewardList;
class LuckyDrawList;
class LvExpList;
class MapPaintDataList;
class MonsterDataList;
class NDJOpenList;
class NewerGuiderList;
class NPCDataList;
class RaidStarList;
class RecastNeedList;
class RechargeList;
class RewardTable;
class Role;
class RoomInfo;
class RulereadList;
class RuneopeninfoList;
class RunepageopeninfoList;
class SceneObject;
class ShopList;
class SignRewardList;
class SkillList;
class SmashShopList;
class TaskBaseList;
class TeamInfo;
class Texture;
class TipsList;
class TreeAsset;
class TrinketLvList;
class TrinketTaskList;
class ugcattbuiteList;
class ugcelementList;
class UpGradeRewardList;
class VipList;
class WeekendBattleList;
class WeekLoginRewardList;
class ZhuchengGuiderDataList;
struct DTSItem;
struct DTSFightBaseData;
struct FightBaseData;
struct Item;

class GameCache : public FightCache, public ChatCache {
 public:
  // Identity and channel
  static inline std::string version = "1.12.02";
  static inline std::string intVersion = "26";    // of resources and protocol
  static inline std::string ServerKey = "quick";  // login channel
  static inline RunModel runModel = RunModel::QuickSDK;
  static inline bool IsShowAdvertisment = false;
  static inline std::string credential;  // the session of the account; never logged
  static inline int ServerID = 1;
  static inline int areaId = 1;
  // Whether the platform services of a channel are in use.
  static bool IsSDK();

  static bool CheckResource(int itemid, int num);  // GameCacheTool's, which tells the player why not

  // Device and display
  static inline EffectLevel DeviceEffectLevel = EffectLevel::中级;
  static inline ::PlayerVoiceOnBattle playerVoiceOnBattle = PlayerVoiceOnBattle::播放队伍内全部;
  static inline Ref<Camera> UICamera;
  static inline Ref<::Canvas> Canvas;
  static inline Ref<SceneObject> UIParent;                                           // every window is created below it
  static inline std::unordered_map<std::string, std::shared_ptr<Texture>> HeadTexs;  // portraits by look

  // The session: what belongs to the player who is logged in. The way back to the login ends it as a whole.
  static void EndSession();
  static Own<Role>& GameUserInfo;  // empty until the login
  static Guild* const MyGuild;
  static ::RoomInfo* const RoomInfo;
  static ::RoomInfo* const GuildTeam;  // the guild's squad room
  static TeamInfo* const TeamInfos;
  static DTSRoomInfo* const DTSRoomInfos;
  static std::vector<Json>& MaiList;      // the mailbox, in the order of arrival
  static std::vector<Json>& outTimeItem;  // worn things whose time ran out; the next room tells the player
  static int& newMailNum;
  static bool& isUnReadFriendMsg;
  static bool& isJoinRank;  // after a rank fight: back into its room
  static bool &HaveMail, &AllRead, &IsSign;
  static bool& isNewLogin;  // the lobby clears it once
  static bool& IsFirstOpenChatUI;

  static inline std::string daymodel;       // the day's fight styles as sent
  static inline std::string olddaymodel;    // those that the lobby told the player about
  static inline std::vector<int> RoomMode;  // the same as numbers
  // Of which one is played in match rooms: two for the first of the day's styles, two for the others
  static inline int RoomPro1_Map1 = 0, RoomPro1_Map2 = 0, RoomPro2_Map1 = 0, RoomPro2_Map2 = 0;
  static inline int dayweapon = 10101;
  static inline bool isOpenDts = false;                                   // an event opens battle royale
  static inline FightStyle CurSelectedFightStyle = FightStyle::随机模式;  // to look for a match in; the lobby sets it

  // What windows leave for each other; nothing of it outlives the run
  static inline bool isPlayEffect = true;           // while gifts are opened
  static inline bool isPlayAnimation = true;        // before a lucky draw's result
  static inline int64_t ActiveOnlineTimeLocal = 0;  // of the online gift box, local time

  // What changed about another player in the walkable city; the argument is his user id.
  static inline Event<int> OnCharacterChange, OnClothsChange, OnShoesChange, OnTiresChange, OnPendantsChange,
      OnCoordChange, OnPlayerLeave, OnEnterFight, OnSitChange, OnNameOrTittleChange;

  // User ids of robots and monsters
  static constexpr int MinRobotID = -999999, MaxRobotID = -1;
  static constexpr int MinMonsterID = -2000000, MaxMonsterID = -1000000;  // the upper end is none
  static bool IsRobot(int id);
  static bool IsMonster(int id);
  static constexpr int StationID = -12000000;  // of the transport, among the monsters
  static constexpr int CenterTowerLoc = 255;   // the seat of the cannon in the middle
  static inline bool isBehaviorTree = false;   // robots follow the trees of the bundle, not the built-in ones
  static inline int isUGCForTestVersion = 1;   // 1: maps made by players have their own rules for paint and monsters

  // Battle royale: the items of the fight by their index
  static std::unordered_map<int16_t, DTSItem> DTSItemList;
  static inline std::vector<const Item*> DTSWeaponItems;

  // Tables from the data bundle
  static ItemList Items;
  static EmboitementList Emboitements;
  static SkillList BaseSkills;
  static HeroList HeroDatas;
  static std::vector<::FightBaseData> FightBaseList;
  static inline const ::FightBaseData* FightBaseData = nullptr;  // the row in force
  static inline std::shared_ptr<const ::DTSFightBaseData> DTSFightBaseData;
  static AttributeList Attributes;
  static ShopList Shops;
  static RaidStarList RaidStar;
  static RulereadList Ruleread;
  static MapPaintDataList MapPaintDatas;
  static AchieveBaseList AchieveBaseDatas;
  static ugcattbuiteList ugcattbuites;
  static ugcelementList ugcelements;
  static inline std::unordered_map<std::string, int> UGCMeshDataPaintSizeDic;  // by the item's name
  static TrinketLvList trinketLvList;
  static TrinketTaskList trinketTaskList;
  static WeekendBattleList weekendBattleList;
  static LuckyDrawList luckyDraws;
  static DTSBombardmentTable DTSBombardmentList;
  static FunctionOpenDataList functionOpenDataList;
  static CombinationList CombinationDatas;
  static GuideList GuideDatas;
  static NewerGuiderList NewerGuiderDatas;
  static BattlePatternList BattlePatternDatas;
  static LevelMapDataTable LevelMapDataList;
  static LevelMapTabDataTable LevelMapTabDataList;
  static BingoRewardList BingoReward;
  static GiftBagList GiftBag;
  static RechargeList Recharge;
  static LvExpList LvExp;
  static RewardTable Reward;
  static TipsList Tips;
  static GameMapList Map;
  static ArtResourceList ArtResource;
  static MonsterDataList MonsterDataLists;
  static TaskBaseList TaskBase;
  static GuildJobList GuildJobS;
  static GuildLevelList GuildLevelS;
  static BuffList buffs;
  static inline std::vector<std::vector<int>> BuffMatrix;
  // How a buff of the first type, which is new, gets along with one of the second, which is there.
  static BuffRelationship GetTwoBuffRelationship(int buffType1, int buffType2);

  // Tables from the server
  static ConfigList Config;
  static ActivityTimeList actTimes;
  static ActivityConditionList actConditions;

  // Tables that nothing fills yet; windows show them as empty
  static GoldShopList GoldShopDatas;
  static VipList Vipdatas;
  static GuiderList GuiderDatas;
  static ItemAttributeList ItemAttributes;
  static LiveRewardList LiveRewards;
  static NPCDataList NPCDatas;
  static ZhuchengGuiderDataList ZhuchengGuiderDatas;
  static amplifierList amplifiers;
  static amplifierpropertiesList amplifierproperties;
  static SmashShopList smashShops;
  static AchieveLevelList achLevels;
  static WeekLoginRewardList weekLoginRewards;
  static RuneopeninfoList runeopeninfos;
  static RunepageopeninfoList runepageopeninfos;
  static NDJOpenList ndjopeninfos;
  static RecastNeedList RecastNeedDatas;
  static SignRewardList SignReward;
  static GradeRewardList GradeReward;
  static UpGradeRewardList UpGradeReward;
  static InnateList Innate;
  static InnateLevelList InnateLevel;
  static inline std::vector<std::string> firstName, boyName, girlName;

  // Behaviour trees by name
  static inline std::unordered_map<std::string, std::shared_ptr<TreeAsset>> externalBehavior;

  // Bundles that stay open
  static inline std::shared_ptr<Bundle> DataAssetBundle, AdImageAssetBundle, ControllerAssetBundle,
      PaintTexturesAssetBundle, TiresAssetBundle, LuaScriptsAssetBundle, IconAssetBundle, EquipsAssetBundle,
      ClothsAssetBundle, MonsterAssetBundle, ShoesAssetBundle, PendantsAssetBundle, MapSkyColldierAssetBundle,
      UGCItemsAssetBundle, UGCLightMapsAssetBundle;
};
