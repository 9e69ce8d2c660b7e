// Who loses one match after the other meets robots that are easier to beat, until he has won again.
#pragma once

class LosingStreak {
 public:
  static void Count(bool won);             // a match
  static int LevelOfOpponents(int usual);  // of robots; see AICache

 private:
  static inline int defeats = 0;  // in a row, since the client runs
};
