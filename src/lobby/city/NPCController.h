// Somebody or something on the square that helps: the mayor, a cat that knows a lot, a mailbox, the board of the best.
#pragma once

#include "data/CombatRows.h"
#include "lobby/walk/PlayerController.h"

class NPCController : public PlayerController {
 public:
  enum Type { Cat = 1, Rankings, Mailbox, Mayor };
  static Ref<NPCController> Make(const NPCData& row);
  const NPCData& Row() const { return row; }
  void Talk();  // the player has come to it

 private:
  void ShowTower();
  NPCData row;
};
