// What a client and the fight server tell each other, by the names that it has on the wire. GameObject::Of writes such
// a message, As reads it. What is optional isn't always told.
#pragma once

#include <optional>
#include <string>

#include "engine/base/fields.h"
#include "engine/net/game_object.h"

// A client joins its fight, or comes back into it.
struct JoinServer {
  int32_t grid = 0, gid = 0;      // room, role
  int32_t ms = 0;                 // ping
  std::vector<int16_t> rt;        // by seat: tenths of seconds until it is back after a death
  std::optional<bool> reconnect;  // he was in this fight
  std::optional<int32_t> since;   // and so he has its pictures up to this clock
  std::optional<bool> isGuild;
  FIELDS(grid, gid, ms, rt, reconnect, since, isGuild)
};

// The answer to that, and whatever changes later.
struct FightNews {
  std::optional<std::string> robot;  // who runs which robots: "1001:-3,-5#1002:-4"
  std::optional<int32_t> ow;         // whose client decides about the mode
  std::optional<float> crt;          // seconds left
  // To who comes back: where he stood, and "1001,3;-5,2" for everybody.
  std::optional<std::string> xyz, die, kill, weaponId;
  std::optional<int32_t> relivePoint;
  FIELDS(robot, ow, crt, xyz, die, kill, weaponId, relivePoint)
};

// Live talk with the own side: 60 ms of a voice, and to the others whose it is. Who only listens sends an empty one now
// and then.
struct VoiceNews {
  int32_t u = 0;  // role
  int32_t n = 0;  // number of the packet
  Bytes v;
  FIELDS(u, n, v)
};

// Ten times a second: how the fighters of a client stand, and what happened.
struct ClientNews {
  int32_t u = 0;                           // role
  Bytes mdfw;                              // a MightUpProtocol
  int32_t t = 0;                           // when that was, in milliseconds of its own clock
  int32_t hn = 0;                          // the number of the first event
  std::vector<int16_t> hp;                 // four numbers each: victim, attacker, weapon, change
  std::optional<std::vector<int32_t>> nw;  // by seat: next weapons
  std::optional<std::vector<int16_t>> ms;  // how a mode stands: left, right, whether it is over
  FIELDS(u, mdfw, t, hn, hp, nw, ms)
};
