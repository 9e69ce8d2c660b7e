// The rule book of a battle royale: poison, who is down and who helps him up, who is out, who has won. It decides where
// no fight server does, and knows no window.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "data/CharacterRecords.h"
#include "engine/base/event.h"
#include "fight/flow/Referee.h"

class RoomUserInfo;

class DtsReferee : public LocalReferee {
 public:
  static Ref<DtsReferee> Now();  // empty where a server decides

  Routine Join() override;
  void EachFrame() override;
  void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) override;
  void Heal(PlayerControllerManager& fighter, float change) override;
  void Fall(PlayerControllerManager& fighter, int killer, int weapon) override;

  void Escape(int team);  // it got away; for the others it is over

  // For the settlement: the own team as "role,kills,damage,seconds,place;...", and the place of the team.
  std::string Deeds() const;
  int TeamPlace() const;
  float HelpOf(const RoomUserInfo& downed) const;  // 0..1: how far he is up again
  Event<int> won;                                  // the last team that stands; 0: none does

 private:
  struct Life {
    float damage = 0;
    float seconds = 0;           // that he lived
    int place = 0;               // 0 while he does
    float down = 0, helped = 0;  // seconds
  };
  void Nurse(RoomUserInfo& seat);
  void Poison();
  void LetOut(PlayerControllerManager& fighter, int killer);
  void LookForWinner();

  // Things, in DtsLoot.cpp
  void Equip();
  void Grant();  // what the player wishes
  std::optional<DTSItem> Judge(const DTSItem& wish);
  void Pack(const RoomUserInfo& seat);  // what the dead leave, as a box
  void LetRobotsTake();
  float Absorb(const PlayerInfo& hurt, float harm);  // what his armour takes of it
  void Return(PlayerControllerManager& fighter);

  std::map<int, Life> lives;  // by role id
  std::map<int, int> places;  // of the teams that are out
  float sinceSecond = 0;
  int16_t lastBox = 0;
  bool isWon = false;
};
