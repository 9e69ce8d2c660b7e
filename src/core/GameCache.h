// The process-wide state of the client: read everywhere, written on the main thread only. Nothing here is reset as a
// whole. Its parts live in headers of their own, and all of them name types without including them.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/GameEnums.h"
#include "engine/base/event.h"
#include "engine/base/own.h"
#include "engine/base/ref.h"

class Camera;
class Canvas;
class Guild;
class PlayerControllerManager;
class Role;
class RoomInfo;
class SceneObject;
class TeamInfo;
class Texture;

class GameCache {
 public:
  // Identity and channel
  static inline std::string intVersion = "26";    // of resources and protocol
  static inline std::string ServerKey = "quick";  // login channel
  static inline RunModel runModel = RunModel::QuickSDK;
  static inline std::string credential;  // the session of the account; never logged
  static inline int ServerID = 1;
  static inline int areaId = 1;
  // Whether the platform services of a channel are in use.
  static bool IsSDK() { return runModel != RunModel::内部测试 && runModel != RunModel::对外测试; }

  // Device and display
  static inline EffectLevel DeviceEffectLevel = EffectLevel::中级;
  static inline ::PlayerVoiceOnBattle playerVoiceOnBattle = PlayerVoiceOnBattle::播放队伍内全部;
  static inline Ref<Camera> UICamera;
  static inline Ref<::Canvas> Canvas;
  static inline Ref<SceneObject> UIParent;                                           // every window is created below it
  static inline std::unordered_map<std::string, std::shared_ptr<Texture>> HeadTexs;  // portraits by look

  // Player, room, team and guild
  static Own<Role> GameUserInfo;  // empty until the login
  static Own<Guild> MyGuild;
  static Own<::RoomInfo> RoomInfo;
  static Own<TeamInfo> TeamInfos;

  // User ids of robots and monsters
  static constexpr int MinRobotID = -999999, MaxRobotID = -1;
  static constexpr int MinMonsterID = -2000000, MaxMonsterID = -1000000;  // the upper end is none
  static bool IsRobot(int id) { return id >= MinRobotID && id <= MaxRobotID; }
  static bool IsMonster(int id) { return id >= MinMonsterID && id < MaxMonsterID; }
};
