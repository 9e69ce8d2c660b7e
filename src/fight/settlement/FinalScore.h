// How a fight of two sides ended. It is counted once, while the fighters are still there; each page tells its part.
#pragma once

#include "data/RoomInfo.h"

struct FinalScore {
  bool isWin = false;
  int winners = 0, losers = 0;         // points of both sides
  RoomInfo::Seats _winUserList, lost;  // who fought for them, the best first
  int Own() const { return isWin ? winners : losers; }
  int Others() const { return isWin ? losers : winners; }

  // Everybody has his place by what this client saw, and the settlement's figures. Without its totals the side that did
  // more has won, whatever `isWin` says.
  static FinalScore Of(const Json& settlement, bool isWin, RoomInfo::Seats fighters);
};
