// The part of GameCache that is about the running fight: everybody in it, who drives the robots, and the ways out.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>

#include "engine/base/event.h"

class GameObject;
class PlayerControllerManager;
class RobotBehaviorManager;
class RoomUserInfo;
class Texture;

class FightCache {
 public:
  // By user id; robots are among the fighters. Empty outside of fights.
  static inline std::unordered_map<int, Ref<PlayerControllerManager>> playerDic;
  static inline std::unordered_map<int, Ref<RobotBehaviorManager>> RobotDic;
  static inline Event<> Cleared;  // what else was kept for a fight is of no use any more

  // The own fighter; who watches has that of the room's owner.
  static Ref<PlayerControllerManager> MainPlayer();
  static void SetMainPlayer(Ref<PlayerControllerManager> fighter);
  static Ref<PlayerControllerManager> GetPlayerPCM(int UserID);
  static void AddPlayerDic(Ref<PlayerControllerManager> fighter);
  static void InitRobot(bool isEnable);
  static void RobotGameOver();

  // Messages of the fight server: "sst" seconds until it opens, "robot" who drives whom.
  static void ExtractRoomUserInfoList(const GameObject& data);
  static void ServerST(const GameObject& data);
  static void RobotControllerChange(const GameObject& data);

  static void ClearFightCacheData();
  static void RemovePlayerObj();  // its fighters
  // From the fight, and from its room, to the lobby. Once.
  static void LeaveFight();
  static void LeaveFightServer();  // it is over for this player, and he stays to see how it ends
  static void LeaveRoomServerAPI();
  static void DTSEnterFight();
  static std::shared_ptr<Texture> GetRenderHead();  // takes the own fighter out of the fight for its portrait
  static void CameraAndLiveforEver();               // before a change of scene: keeps what outlives it

 private:
  friend struct RobotHandOver;
  static void ChangeRobot(RoomUserInfo& seat);
  static void ChangeRobotToSelf(RobotBehaviorManager& robot);  // this client drives it from now on
  static void ChangeRobotToOther(RobotBehaviorManager& robot);
  static void LeaveFightClear();
  static inline Ref<PlayerControllerManager> mainPlayer;
};
