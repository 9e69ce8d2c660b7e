// What is told about a fighter during a fight: whose side it is on, its colours, how it does. Towers, monsters and
// bombs that paint have a bare one.
#pragma once

#include "data/Role.h"
#include "data/RoomInfo.h"

class PlayerInfo : public Tracked {
 public:
  // What the two sides leave in the paint textures; brawls and battle royale paint in real colours.
  static constexpr QxColor RedPaintColor{255, 0, 0, 0}, GreenPaintColor{0, 255, 0, 0}, BluePaintColor{0, 0, 255, 0};

  void SetUserId(int id) { UserId = id, isMain = id == Role::OwnId(); }

  Ref<RoomUserInfo> ORoomUserInfo;  // its seat
  int UserId = 0, Group = 0;
  bool IsMain() const { return isMain; }  // the local player
  bool IsOwnerRobot() const {
    return ORoomUserInfo && ORoomUserInfo->IsRobotController;
  }  // a robot that this client runs
  bool RunsHere() const { return isMain || IsOwnerRobot(); }
  bool IsMainPlayerFriendly = false;

  QxColor SelfColor, OtherColor;  // real ones
  QxColor SelfPaintColor, OtherPaintColor;
  Colour SelfTrueColor() const { return SelfColor.ToColour().Alpha(1); }

  float AddMoScroe = 0;
  bool IsInvincible = false;
  void SetBaseInOrOut(bool inside) { IsInvincible = inside; }  // of the own base

 private:
  bool isMain = false;
};
