// What a client and the fight server tell each other, by the names that it has on the wire. GameObject::Of writes such
// a message, As reads it. What is optional isn't always told, and both sides can do without what is marked (more).
#pragma once

#include <optional>
#include <string>

#include "engine/base/fields.h"
#include "engine/net/game_object.h"

// A client joins its fight, or comes back into it.
struct JoinServer {
  int32_t grid = 0, gid = 0;      // room, role
  int32_t ms = 0;                 // ping
  std::optional<bool> reconnect;  // he was in this fight
  std::optional<int32_t> since;   // (more) and so he has its pictures up to this clock
  std::optional<bool> isGuild;
  FIELDS(grid, gid, ms, reconnect, since, isGuild)
};

// The answer to that, and whatever changes later.
struct FightNews {
  std::optional<std::string> robot;  // who runs which robots: "1001:-3,-5#1002:-4"
  std::optional<int32_t> ow;         // (more) whose client decides about the mode; else it is the room's owner
  std::optional<float> crt;          // seconds left
  // To who comes back: where he stood, and "1001,3;-5,2" for everybody.
  std::optional<std::string> xyz, die, kill, weaponId;
  std::optional<int32_t> relivePoint;
  std::optional<int16_t> clock;  // of the server, from which his own goes on
  FIELDS(robot, ow, crt, xyz, die, kill, weaponId, relivePoint, clock)
};

// Live talk with the own side: 60 ms of a voice, and to the others whose it is. Who only listens sends an empty one now
// and then.
struct VoiceNews {
  int32_t u = 0;  // role
  int32_t n = 0;  // number of the packet
  Bytes v;
  FIELDS(u, n, v)
};

// (more) What only a client knows of its record; it travels beside it. So do, as "before", the last ones, until the
// server has confirmed them: packets get lost, and no hit shall.
struct ClientNews {
  int32_t t = 0;  // when its fighters stood so, in milliseconds of its own clock
  // What each hit takes from each whom it hit, in hundredths of a percent of all his hit points: with buffs, as strong
  // as a robot may be, and all bullets of one shot. What it takes from a tower, in tenths of hit points.
  std::vector<int16_t> harm;
  std::vector<int16_t> hp;  // what else they won or lost, in threes: a seat, such hundredths, a skill
  FIELDS(t, harm, hp)
};
