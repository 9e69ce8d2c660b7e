// Two dozen made-up players, so that lists of people are never empty. Their numbers begin at 501, those of players at
// 1001. In rooms and teams they sit as robots, with negative numbers: a positive one wants a fight server.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "engine/base/json.h"

namespace host {

struct Player;
class Game;

// What others see of somebody, whoever he is.
struct Person {
  int id = 0;
  std::string name;
  int sex = 1, color = 0, eyeColor = 0, level = 1, step = 0;
  std::string equips = {};  // "101,10001;102,20001": kind, item
  int title = 0;
  int guild = 0;  // number of a made-up one, from 1; 0: none. Players' guilds stand in their own records
  bool online = true;

  std::string Info() const;  // "name;sex;color;eye colour;level;step"
  bool IsNeighbour() const { return id > 0 && id < 1000; }
};

std::span<const Person> Neighbours();
// From now on they, their guilds and all players are called as long as players may call themselves. For pictures of
// windows that have to hold such names.
void CallEverybodyLong();
bool IsEverybodyLong();
inline constexpr const char *LongName = "WonderwomanOfMelbourne1", *LongGuild = "深海彩虹章鱼舰队";

constexpr int SeatOfNeighbour(int id) { return -900000 - id; }
constexpr bool IsSeatOfNeighbour(int gid) { return gid <= -900501 && gid > -901000; }
// Who sits there, as friends and guilds know him.
constexpr int RoleInSeat(int gid) { return IsSeatOfNeighbour(gid) ? -900000 - gid : gid; }

// A player, a neighbour, a neighbour's seat, or a robot that fights have; nothing for numbers that nobody has.
std::optional<Person> PersonOf(Game& game, int id);
Person PersonOf(const Player& player);

}  // namespace host
