// The two records of a fight: what a client tells of the fighters that it runs, and the picture that everybody gets.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>

#include "engine/net/game_object.h"
#include "fight/link/ToldSkills.h"

namespace host {

constexpr int UsualSeats = 8, MostSeats = 16;  // the second in battle royales

// One fighter, as the client that runs him tells it. Places in hundredths of a metre.
struct Stand {
  using Place = std::array<int16_t, 3>;
  enum Action : uint8_t { None, Starts, Releases, Goes, Ends, SuperJump };

  Place place{}, target{};
  uint8_t gained = 0, moveAngle = 255, figureAngle = 0, heading = 0;
  uint8_t state = 0;  // action and jump, four bits each
  bool noInk = false, enemyInk = false, fish = false;
  uint8_t skill = 0, step = 0, pitch = 0, stroke = 0, charge = 0;

  int Acts() const { return state & 15; }
  bool HasStroke() const { return TellsStroke(skill, static_cast<SkillState>(Acts())); }
  bool HasCharge() const { return TellsCharge(skill, static_cast<SkillState>(Acts())); }
};

struct ClientRecord {
  int16_t clock = 0;  // counts the client's records
  std::array<std::optional<Stand>, MostSeats> seats;

  // Nothing when they are malformed.
  static std::optional<ClientRecord> Read(std::span<const uint8_t> bytes, int places = UsualSeats);
};

struct DownSeat {
  bool there = false, online = false;
  int16_t heard = 0;  // the last clock of the client that runs it
  Stand stand;
  uint8_t health = 100;               // percent
  uint8_t killer = 0, relivePad = 0;  // a seat; a pad in brawls
  int16_t killedBy = 0;               // a skill, or a hazard
  int32_t nextWeapon = 0;             // with random weapons
  uint16_t score = 0;
};

// Three streams: bits, bytes, shorts. Scores come with every fifth clock.
GameObject::Ptr PictureOf(int16_t clock, int style, std::span<const DownSeat> seats);

}  // namespace host
