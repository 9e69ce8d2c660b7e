// The room the player is in: its style, map, colours and seats.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/GameEnums.h"
#include "core/TeamColours.h"
#include "data/CharacterRecords.h"
#include "data/DtsRows.h"
#include "data/FightRules.h"
#include "data/MapItemData.h"
#include "data/Outfit.h"
#include "data/PiexlIndex.h"
#include "engine/base/event.h"
#include "engine/base/json.h"
#include "engine/base/ref.h"

class PlayerControllerManager;
class PlayerInfo;

enum class DieState : int32_t { 未死亡 = 0, 倒地 = 1, 死亡 = 2 };

// One seat: who sits there, what they wear, and how they did in the fight.
class RoomUserInfo : public Tracked {
 public:
  Ref<::PlayerInfo> PlayerInfo;  // the fighter of the running fight
  Ref<PlayerControllerManager> pcm;
  int gid = 0, cid = 0;  // role id; negative for robots
  std::string ip;        // of his machine, for a direct link; empty unless a server tells it
  bool online = true, isOwner = false, Ready = false;
  bool isRobot = false;
  int robotControllerID = 0;       // the role whose client drives this robot
  bool IsRobotController = false;  // this client does
  bool IsLeftGroup = true;
  int sex = 1;
  std::string name;
  UserEquipeds UserEquips;
  std::string DTSDefaultEquip;
  int aHeroID = 0;
  Colour selfColor{1, 0.92156863f, 0.015686275f, 1};
  int characterColor = 0, eyeColor = 0, grade = 0, step = 0;
  int isInScene = 0;  // has loaded the fight's scene
  int kill = 0, die = 0;
  float score = 0, kdi = 0;
  double readyFinalTime = 0;  // on the frame clock; 0: no deadline
  int port = 0, petModel = 150001, petSkillId = 0, petSkillLevle = 0, petLevle = 0;
  int trueGrandeSkillId = 0, trueActiveSkillId = 0;
  std::vector<int> runeTpList;  // attributes that chips improve
  std::vector<CharacterInnate> talents;
  int titleId = 0;
  int GodKillNumber = 0;
  // Battle royale
  bool isSignPoint = false;
  Vec2 UIFlyPoint{0};
  Vec3 SceneFlyPoint{0};
  int MapID = 0, teamNumber = 0, TeamIdx = 0, teamColorIdx = 0;
  bool isCaptain = false;
  int rescueCount = 0, MaxRescue = 4;
  DieState HpDieState = DieState::未死亡;
  bool IsHasLiveFriend = true;
  std::vector<CharacterItem> DTSItemList;

  int Loc() const { return loc; }
  void SetLoc(int seat);  // odd seats are on the left
  void Binding(Ref<::PlayerInfo> info, Ref<PlayerControllerManager> controller);
  void SetInfo(std::string_view info, std::string_view equip);
  // Robots only: who drives it now. Raises `controllerChanged` when this client starts or stops.
  void SetController(int roleId);
  void TakeWeaponSkills();  // those of the worn weapon

  static inline Event<RoomUserInfo&> controllerChanged;

 private:
  int loc = 1;
};

class RoomInfo {
 public:
  using Seat = std::shared_ptr<RoomUserInfo>;
  using Seats = std::vector<Seat>;

  FightStyle lastFightStyle = FightStyle::默认;
  bool IsRejoinFight = false;
  RoomMatchType MRoomMatchType = RoomMatchType::None;
  int PersonLimit = 8;
  int grid = 0;     // the room's id on the server; 0: no room, negative: a guild's
  int roomNum = 0;  // shown to players
  int groid = 0;    // the owner's role id
  int maxNumb = 0, currentWatchRoomID = 0;
  int mapId = 0;
  bool isPVE = false;
  RoomStatus state = RoomStatus::创建;
  int colorGroup = 0;
  QxColor CenterColor, LeftColor, RightColor;
  int LeftScore = 0, RightScore = 0;
  std::string leftName, rightName, name = "团体竞技";
  Seats RoomUserList;       // as the lobby sees them
  Seats FightRoomUserList;  // frozen for the running fight
  int MVPgid = 0;
  std::string fightServer;   // host:port, as the room last told
  std::string serverIpPort;  // of the fight that starts: host:port:id:zone; empty: this client decides
  bool isPasswordRoom = false;
  std::string RoomPassword;
  Seats MyDtsTeamGroup, DtsCaptainUsers;
  Seat MyDtsCaptainUserInfo;
  std::vector<DtsNarrowTime> DtsNarrowTimeList;
  std::map<int, MapItemData> DtsMapItems;  // item points by their ids
  int MaxItemID = 0;                       // the highest id ever seen
  std::vector<int> DtsBombardmentList;
  int DtsItemPlan = 0, DtsNarrowID = 0;
  bool isWatchBattleStyle = false;
  // Ink that lies there when the map of such a fight is made.
  std::vector<PiexlIndex> willDetailPiexlDataOfWatchBattle;
  std::vector<int> canUseLocList;  // seats that the room's screen offers
  int tp = 0;                      // of the last message

  // User-made maps: the one fought on, and the settings being edited
  std::string ugcMapName, ugcChangeMapName, ugcMName;
  int ugcChangeMapType = 0, ugcChangeMapNum = 0, ugcChangeMapMusic = 0, ugcChangeMapEnviron = 0;
  std::vector<uint8_t> ugcTxtBytes, ugcJpgByte;

  FightStyle MFightStyle() const { return fightStyle; }
  void SetMFightStyle(FightStyle style);
  const FightRules& Rules() const { return *rules; }
  int AlivePlayerCount() const;
  void SetAlivePlayerCount(int count);
  // Empty texts change nothing. Points that can't be read are left out and logged.
  void SetDtsMapItemStr(std::string_view text);
  void SetDtsBombardmentStr(std::string_view text);

  // One message about the room. Keys that are missing keep what is there; seats go only when somebody leaves.
  void UpdateInfo(const Json& data);
  void UpdateRobotController(const Json& entry, RoomUserInfo& seat);
  void Clean();
  void CloneList();  // freezes the seats for a fight

  // A room that only this client knows takes the place of the present one: for the range, trainings, levels. It has new
  // colours; the player is its owner and sits on seat 1.
  //   RoomInfo::MakeLocal(FightStyle::靶场).AddSelf();
  //   MapAction::EnterMap(map);
  static RoomInfo& MakeLocal(FightStyle style, RoomMatchType type = RoomMatchType::None);
  RoomUserInfo& AddSelf(int weapon = 0);  // in what he wears; with another weapon than his own, if one is named
  RoomUserInfo& AddRobotRoomUser(int loc);
  void AddRobots(int count);  // on the next free seats, which lie on both sides in turn

  // Seats; null when there is none
  enum Where : int32_t { InLobby = 1, InFight = 2 };  // which list; any other number is the lobby's
  Seat GetSelfInfo();
  Seat GetRoomUser(int userId, Where tp) const;
  Seat GetRoomUserByLoc(int loc, Where tp) const;  // in a fight, the lobby's seats count as well
  Seat GetRoomOwnerInfo(Where tp) const;
  bool IsRoomOwner() const;

  bool IsDaLuanDouMode() const { return rules->brawl; }
  bool IsAllRobot() const;  // exactly one is none
  int People() const;       // in the room, robots left out
  // Everybody stands on the left: levels are passed together, and a squad's opponents come with its fight.
  bool IsOneSided() const {
    return MRoomMatchType == RoomMatchType::战队赛 || rules->start == FightRules::Start::AtOnce;
  }
  bool NotConnectFightStyle() const;  // who has only robots around needs no fight server
  // Whether a fight that starts now needs no fight server. The running one has its referee.
  bool IsNotConnectToFightServer() const;
  // Who comes back, or looks on, needs the server even when he is the only one left.
  bool IsNeedConnectToFightServer() const;

  // Why the owner can't start; empty when it is possible.
  std::string IsCanStart() const;
  std::string DLDCanStart() const;
  std::string IsMarryCanStart() const;

 private:
  void UpdateRoomColor(const Json& data);
  void UpdateIPPort(const Json& data);
  void UpdateSeatChange(const Json& data);
  // One seat of a message.
  void UpdateUser(const Json& entry);
  void UpdataDTSUserInfo(const Json& entry, RoomUserInfo& seat);
  void UpdateIsInScene(const Json& entry, RoomUserInfo& seat);
  void UpdateActiveSkill(const Json& entry, RoomUserInfo& seat);
  void UpdateGrandeSkill(const Json& entry, RoomUserInfo& seat);
  void UpdateReadyFinalTime();
  void UpdateDTSData(const Json& data);
  void ResetDtsBag();
  void UpdateSelfColor(RoomUserInfo& seat) const;
  FightStyle fightStyle = FightStyle::默认;
  const FightRules* rules = &FightRules::Of(fightStyle);
  int alivePlayerCount = 0;
};
