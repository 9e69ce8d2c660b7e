// The picture of tower push: how the cores, the towers and the cannon stand, and the fighters.
#pragma once

#include <array>

#include "fight/link/MightDownProtocol.h"

struct HomeData {
  uint8_t Blood = 100, Energy = 0;  // percent
};

struct GuardData {
  uint8_t Blood = 100;
  bool IsAttack = false;  // it shoots now
  Centimetres AttackPos;  // there
};

struct CannonData {
  uint8_t SitUserLoc = 0;        // who is in it: a seat; 0: nobody
  uint8_t TurnToMonsterLoc = 0;  // what it aims at: a place among towers and cores
  bool IsCharge = false, IsAttack = false;
};

// Sides have the numbers 0, right, and 1, left.
struct TowerDownProtocol : MightDownProtocol {
  std::array<HomeData, 2> Homes;
  std::array<std::array<GuardData, 4>, 2> Guards;
  CannonData Cannon;

  bool FromBytes(const GameObject& record, FightStyle style) override;
  GameObject::Ptr ToObject(FightStyle style) const override;

 private:
  void Pass(auto& queue);
};
