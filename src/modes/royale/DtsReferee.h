// The rule book of a battle royale: poison, who is down and who helps him up, who is out, who has won. It knows no
// window. With several players the fight server decides, and this one follows what it says.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "data/CharacterRecords.h"
#include "engine/base/event.h"
#include "fight/flow/Referee.h"
#include "modes/royale/DTSTransferController.h"

enum class DieState : int32_t;
class RoomUserInfo;

class DtsReferee : public LocalReferee {
 public:
  static Ref<DtsReferee> Now();  // empty in other fights
  // The sea costs a quarter of all points, and throws him back to the shore; false when he has too few.
  static bool ThrowAshore(PlayerControllerManager& fighter, int hazard);
  static bool AreFewLeft();  // so few that robots go for the nearest one, wherever he is

  Routine Join() override;
  void EachFrame() override;
  void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) override;
  void Heal(PlayerControllerManager& fighter, float change) override;
  void Fall(PlayerControllerManager& fighter, int killer, int weapon) override;

  void Begin();   // everybody is there: who lands where, and with what
  void Decide();  // each frame
  void Strike(PlayerControllerManager& by, PlayerControllerManager& victim, float harm, int skill);
  void Wish(RoomUserInfo& by, const DTSItem& wish);  // he wants it so
  void Escape(int team);                             // it got away; for the others it is over

  bool follows = false;  // the server, which hears what robots and players want
  void Follow(RoomUserInfo& seat, DieState state, float hp, int killer);
  void SetDamage(int role, int hitPoints) { lives[role].damage = static_cast<float>(hitPoints); }

  // For the settlement: the own team as "role,kills,damage,seconds,place;...", and the place of the team.
  std::string Deeds() const;
  int TeamPlace() const;
  // What a robot would go for: the nearest such thing around a place, where the zone will be.
  std::optional<Vec3> FindLoot(const RoomUserInfo& robot, Vec3 around, float within) const;
  std::optional<DTSTransferController::Trip> TripOf(const RoomUserInfo& robot) const;
  static const DTSItem* WantedNear(const RoomUserInfo& robot);                   // where it stands; null: nothing
  static constexpr float HelpTakes = 5;                                          // seconds, until a mate is up again
  static void Help(PlayerControllerManager& by, PlayerControllerManager& mate);  // all that time, again and again
  Event<int> won;  // the last team that stands; 0: none does

 private:
  struct Life {
    float damage = 0;
    float seconds = 0;                     // that he lived
    int place = 0;                         // 0 while he does
    float down = 0, helped = 0, hand = 0;  // seconds; the last while a mate holds on
    int drives = 0;                        // seconds in a mech, of a robot
    float hitAt = -1000;                   // the fight's second in which somebody last did
    float travelledAt = 0;                 // and in which a robot last took a station
  };
  static bool HasStandingMate(const RoomUserInfo& seat);
  void Nurse(RoomUserInfo& seat);
  void Poison();
  void LetOut(PlayerControllerManager& fighter, int killer);
  void LookForWinner();

  // Things, in DtsLoot.cpp
  void Equip();
  void Change(const std::vector<DTSItem>& things);
  std::optional<DTSItem> Judge(RoomUserInfo& by, const DTSItem& wish);
  void Pack(const RoomUserInfo& seat);  // what the dead leave, as a box
  void LandAirdrops();
  void LetRobotsHelp();
  void LetRobotsTake();
  void LetRobotsHeal();
  void LetRobotsThrow();
  void LetRobotsBoard();
  void LetRobotsTravel();
  void UseUp(RoomUserInfo& by, const DTSItem& thing);
  float Absorb(const PlayerInfo& hurt, float harm);  // what his armour and his helmet take of it
  void LetIn(PlayerControllerManager& fighter);

  std::map<int, Life> lives;  // by role id
  std::map<int, int> places;  // of the teams that are out
  float sinceSecond = 0;
  int16_t lastBox = 0;
  bool isWon = false;
  std::set<int16_t> moved;  // things
};
