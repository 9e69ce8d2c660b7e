// The two records of a fight: what a client tells of the fighters that it runs, and the picture that everybody gets.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>

#include "engine/net/game_object.h"
#include "fight/link/ToldStand.h"

namespace host {

constexpr int UsualSeats = 8, MostSeats = 16;  // the second in battle royales

struct ClientRecord {
  int16_t clock = 0;  // counts the client's records
  std::array<std::optional<ToldStand>, MostSeats> seats;

  // Nothing when they are malformed.
  static std::optional<ClientRecord> Read(std::span<const uint8_t> bytes, int places = UsualSeats);
};

struct DownSeat {
  bool there = false, online = false;
  int16_t heard = 0;  // the last clock of the client that runs it
  ToldStand stand;
  uint8_t health = 100;               // percent
  uint8_t killer = 0, relivePad = 0;  // a seat; a pad in brawls
  int16_t killedBy = 0;               // a skill, or a hazard
  int32_t nextWeapon = 0;             // with random weapons
  uint16_t score = 0;
};

// Three streams: bits, bytes, shorts. Scores come with every fifth clock.
GameObject::Ptr PictureOf(int16_t clock, int style, std::span<const DownSeat> seats);

}  // namespace host
