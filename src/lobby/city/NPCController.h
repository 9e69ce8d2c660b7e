// Somebody or something on the square that helps: the mayor, a cat that knows a lot, a mailbox, the board of the best.
#pragma once

#include "data/CombatRows.h"
#include "lobby/walk/PlayerController.h"

class NPCController : public PlayerController {
 public:
  enum Type { Cat = 1, Rankings, Mailbox, Mayor, Matches };
  static Ref<NPCController> Make(const NPCData& row);
  const NPCData& Row() const { return row; }
  void Talk();      // the player has come to it
  void LeaveNpc();  // and goes on
  void PveNpcTalk() const;
  void PveNpcZhidian() const;  // points ahead
  void OnStarted() override;
  void OnFrame() override;

 private:
  void ShowTower();
  void ShowMail();
  NPCData row;
  Ref<SceneObject> PaopaoObj, Mail, OpenMail;  // over who sleeps; over the mailbox: new letters, or none
  double wakeTime = 0;                         // game time of the next move
};
