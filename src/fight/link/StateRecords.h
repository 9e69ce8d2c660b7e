// The two records of a fight on the wire: what this client tells of the fighters that it runs, ten times a second, and
// the picture of everybody that the server sends.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "engine/net/game_object.h"
#include "fight/link/FighterState.h"

struct UpRecord {
  static constexpr int UsualSeats = 8, MostSeats = 16;       // the second in battle royales
  int places = UsualSeats;                                   // of this fight
  int16_t clock = 0;                                         // counts the records of this client
  std::array<std::optional<FighterState>, MostSeats> seats;  // that it runs
  Bytes ToBytes() const;
};

struct ToldFighter {
  bool online = false;
  int16_t heard = 0;   // the last clock that the server heard from the client that runs it
  double time = 0;     // when it was so, in seconds of that client
  FighterState state;  // only when it is online
  int health = 100;    // percent
  std::optional<int> score;
  int kills = 0, deaths = 0;
  int killer = 0, killedBy = 0;  // while it is dead: a seat, a skill or a hazard
  int relivePad = 0, nextWeapon = 0;
};

struct DownRecord {
  int16_t clock = 0;
  std::array<std::optional<ToldFighter>, UpRecord::MostSeats> seats;
  // Nothing when it is malformed. Further values depend on the kind of fight.
  static std::optional<DownRecord> Read(const GameObject& record, bool randomWeapons, bool brawl,
                                        int places = UpRecord::UsualSeats);
};
