// What a fight's clients tell each other about its fighters, by way of the fight server: ten times a second how those
// stand that this client runs, and what counts; 14 times a second how everybody does.
#pragma once

#include <deque>
#include <map>
#include <tuple>

#include "engine/net/game_object.h"
#include "fight/link/MightDownProtocol.h"

class FightLinkClient2;
class PlayerControllerManager;

class FightFrames {
 public:
  FightFrames();
  void Send(FightLinkClient2& link);  // each frame
  void Take(const GameObject& picture);
  static UpProtocolItem ItemOf(const PlayerControllerManager& fighter);  // one that this client runs
  int16_t ServerClock() const { return server; }                         // of the last picture; -1: there was none
  uint32_t ServerTime() const;  // milliseconds since the fight began there, as far as this client can tell
  double HeardAt() const { return heardAt; }  // real seconds, of the last picture; 0: there was none

  // Hit points that a fighter of this client loses or wins, or takes from somebody. Counts when the server says so.
  // `weapon`: a skill or a hazard.
  void Change(const PlayerControllerManager& victim, const PlayerControllerManager* attacker, int weapon, float points);

 private:
  // Victim, attacker, weapon. Seats; 0: nobody.
  using Kind = std::tuple<int16_t, int16_t, int16_t>;
  struct Event {
    int16_t firstTold;  // with this record
    Kind kind;
    int16_t value;
  };
  GameObject::Ptr Record();
  std::vector<int32_t> NextWeapons();
  void Collect(PlayerControllerManager& fighter, int seat);
  void Count(const Kind& kind, float value);
  void Forget(int16_t heard);
  void Apply(const GameObject& picture);

  MightDownProtocol down;
  int16_t clock = 0, server = -1;
  std::map<Kind, float> counted;  // since the last record
  std::deque<Event> events;       // that the server hasn't confirmed
  int firstEvent = 0;             // the first one's number
  std::map<int, int> drawn;       // by seat: the weapon after the next death
  double next = 0;                // record, in real seconds
  double heardAt = 0, beganAt = 0;
};
