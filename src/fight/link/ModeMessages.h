// What the clients of a fight tell each other of what it is about: cars, areas, boxes, balloons, monsters. One client
// decides about them, and the others follow.
#pragma once

#include <vector>

#include "fight/skills/SkillMessage.h"

struct ModeMessage : BaseMessage {};

// How much of its way each side still has to push the car, in percent.
struct StationValueMessage : ModeMessage {
  int LeftValue = 0, RightValue = 0;
};

struct GrabLandScoreMessage : ModeMessage {
  enum Taken : uint8_t { ByRight, ByLeft, ByNobody };
  uint8_t isLeftColor = ByNobody;  // who has just taken the area
  uint8_t leftScore = 0, rightScore = 0;
};

// A box that stands there now, and the buff in it.
struct RandomPopMessage : ModeMessage {
  int16_t buffIndexInList = 0, buffID = 0;
};

// The places in which balloons have just risen.
struct GenerateItemMessage : ModeMessage {
  std::vector<int32_t> IntArray;
};

// A balloon burst. Whose client saw to that tells it.
struct ItemDieMessage : ModeMessage {
  glm::ivec2 intVector2{0};  // its place, and the fighter
};

// Where the car is and what it does.
struct StationTransforMessage : ModeMessage {
  enum Colour : uint8_t { Left = 1, Right = 2, Nobody = 3 };
  Vec3 position{0};
  float heading = 0;                    // degrees
  int transportStation = 1;             // a TransportStation
  int currentIndex = 0, nextIndex = 0;  // of its way's points: the last one, and the one that it heads for
  int transportTowerColor = Nobody;     // who pushes it
};

struct MonsterMessage : ModeMessage {
  int markId = 0;  // its number in the fight
};

// A monster shoots.
struct MonsterFireMessage : MonsterMessage {
  int target = 0;  // a seat
  Vec3 vDir{0};    // that way; if it throws a grenade, longer by the metres
  enum GVEFireType : int16_t { None = -1, 普通攻击, 法术攻击, 特殊攻击 };
  GVEFireType fireType = None;  // of flying robots: a shot, a spell, something of its own
};

// A flying robot is up to something else.
struct MonsterStatueMessage : MonsterMessage {
  int statue = 0;  // a GVEFlyRobotStatue
};

// Where monsters are.
struct MonsterPlacesMessage : ModeMessage {
  struct Place {
    int markId = 0;  // its number in the fight
    Vec3 position{0};
    float heading = 0;  // degrees
    int monsterStatue = 0;
  };
  std::vector<Place> monsters;
};
