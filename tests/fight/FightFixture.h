// A fight of the player and three robots, without a fight server.
#pragma once

#include "data/GameCache.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "tests/Fixture.h"

class FightTest : public ClientTest {
 protected:
  static constexpr int Own = 7;  // the player's id; the robots' are -2 to -4, and the even ones opponents
  // Open ground between walls, with a quay, crates and containers at known places (fight/yard).
  static constexpr int Yard = 0;
  int map = Yard;  // set before Enter
  void SetUp() override;
  static void LogIn();
  static void MakeRoom();         // the player and three robots
  static void AddSeat(int seat);  // up to 8, for a larger fight
  // A battle royale in teams; the player leads the first.
  void MakeIsland(int fighters = 16, int team = 4, int plan = 1);
  static std::vector<int> Arenas();  // the maps that fights about ground are offered on
  void Load();                       // begins to
  void Enter();                      // until it runs
  static void StopRobots();
  struct Ground {
    float left, right, all;  // m2
  };
  static Ground PaintedGround();  // as one sees it from above
  static PlayerControllerManager& Player() { return *GameCache::MainPlayer(); }
};

class FightPictures : public FightTest {
 protected:
  FightPictures() { drawing = true; }
  void Enter();  // and robots stand where they are
};
