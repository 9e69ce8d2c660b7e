// The lessons that fill a fight of their own. Each reads like what happens in it.
#pragma once

#include "tutorial/GuiderUI.h"

struct CharacterLook;

class Courses {
 public:
  static Routine FirstFight(Ref<GuiderUI> ui);  // of a new player, by the steps of a table
  static Routine Train(Ref<GuiderUI> ui);       // an instructor leads the way, over a wall and against puppets
  static Routine Combat(Ref<GuiderUI> ui);      // then against robots
  static Routine Moves(Ref<GuiderUI> ui);       // a run over walls and gaps
  static Routine Arena(Ref<GuiderUI> ui);       // the first fight with robots, which goes on without it

  static CharacterLook Instructor();  // Penny, in the player's ink

  static void NewCharacterSettlement();

  // From the lobby
  static void EnterNewerTrain();
  static void GoCombat();
  static void EnterMoves();
  static GuiderUI::Course Find(std::string_view lesson);  // null: there is none
  // In the fight that is being entered, whose map knows of no lessons.
  static void BeginWithFight(void (*show)());
};
