// The lessons that fill a fight of their own. Each reads like what happens in it.
#pragma once

#include "tutorial/GuiderUI.h"

class Courses {
 public:
  static Routine FirstFight(Ref<GuiderUI> ui);  // of a new player, by the steps of a table
  static Routine Train(Ref<GuiderUI> ui);       // an instructor leads the way, over a wall and against puppets
  static Routine Combat(Ref<GuiderUI> ui);      // then against robots
  static Routine Moves(Ref<GuiderUI> ui);       // a run over walls and gaps

  static void NewCharacterSettlement();

  // From the lobby
  static void EnterTrain();
  static void EnterMoves();
  static GuiderUI::Course Find(std::string_view lesson);  // null: there is none

 private:
  static Routine BeginCombat();
};
