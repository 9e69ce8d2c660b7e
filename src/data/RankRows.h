// Rank battles: what each step asks and pays, and what several victories or defeats in a row are worth.
#pragma once

#include "data/KeyedTable.h"

struct RankUp {
  int ID = 0, Grade = 0;  // the step; 0: none yet
  int UpExp = 0;          // points that lead to the next one
  int WinExp = 0, FailureExp = 0, HiddenPoints = 0, WinCoin = 0, LostCoin = 0;
  std::string Power;
  FIELDS_CLOSED(ID, Grade, UpExp, WinExp, FailureExp, HiddenPoints, WinCoin, LostCoin, Power)
};

// From the step `Rank` on: by how much the first victory counts, the second in a row, the third ...
struct RankAcquire {
  int ID = 0;
  std::string Desc;
  int Rank = 0;
  float Win1 = 1, Lost1 = 1, Win2 = 1, Lost2 = 1, Win3 = 1, Lost3 = 1, Win4 = 1, Lost4 = 1, Win5 = 1, Lost5 = 1,
        Win6 = 1, Lost6 = 1;
  FIELDS_CLOSED(ID, Desc, Rank, Win1, Lost1, Win2, Lost2, Win3, Lost3, Win4, Lost4, Win5, Lost5, Win6, Lost6)
};

// Where a player stands.
struct RankPlace {
  static inline KeyedTable<RankUp, &RankUp::Grade> Steps;
  static inline KeyedTable<RankAcquire, &RankAcquire::Rank> Series;

  int step = 0, points = 0;

  // `series`: victories in a row, below 0 defeats; this battle counts. The first step comes with the first victory.
  RankPlace After(int series) const;
  int Full() const;                               // points that lead to the next step
  int PointsFrom(const RankPlace& before) const;  // won since; below 0: lost
  int Coins(bool won) const;
};
