// What a client may tell of its fighters one by one. Our records tell all of it, so nobody here sends these, and who
// hears one passes over it, but for a drop of ink.
#pragma once

#include "fight/fighter/FightEnums.h"
#include "fight/skills/SkillMessage.h"

struct JoyUpdateMessage : BaseMessage {
  JoystickState joy1 = JoystickState::无操作;
  Vec2 joy1Vec{0};
};

struct LeftJoyMessage : BaseMessage {
  JoystickState Joy = JoystickState::无操作;
  Vec3 Position{0};
  Vec2 JoyVec{0};      // told in whole numbers
  float MoveTime = 0;  // seconds; too short a way isn't told
};

struct RightJoyMessage : BaseMessage {
  Vec3 EulerAngles{0};  // degrees; only the heading is told
};

struct JumpMessage : BaseMessage {};
struct ReliveMessage : BaseMessage {};
struct LandminesMessage : BaseMessage {};

struct FlyMessage : BaseMessage {
  Vec3 TargetPos{0};
};

struct RobotPosMessage : BaseMessage {
  Vec3 vPos{0};
};

struct RobotDyeInkMessage : BaseMessage {
  Vec3 Pos{0};
};

struct ChangeModeMessgae : BaseMessage {
  SelfMode selfMode = SelfMode::人形;
};

struct HitPlayerMessage : BaseMessage {
  int AttackID = 0;
  Vec3 vpos{0};
  float harm = 0;
  int controllerID = 0, WeaponType = 0;
};

struct DieMessage : BaseMessage {
  int AttackID = 0;
};

struct BrushDataMessage : BaseMessage {
  uint8_t BrushModelList = 0;  // how many; they have nothing to tell
};

struct ChooseColorMessage : BaseMessage {
  int colorIndex = 0;
};

struct TransportInfoMessage : BaseMessage {
  uint8_t isOnWalls = 0, isStandStaion = 0;
};

// The colours of a map that a player made.
struct MapIndexMessage : BaseMessage {
  struct UGCIndexToColorAndMark {
    int index = 0;
    uint8_t colorByte = 0;
    int16_t mark = 0;
  };
  std::vector<UGCIndexToColorAndMark> dic;
};
