// A battle royale of several players. The fight server says where everybody is; by the rule book decides one of the
// clients, and hears from the others what their fighters do.
#pragma once

#include <map>
#include <set>

#include "fight/flow/Referee.h"
#include "modes/royale/DtsReferee.h"

class ServedRoyale : public ServerReferee {
 public:
  using ServerReferee::ServerReferee;
  DtsReferee book;

  Routine Join() override;
  void EachFrame() override;
  void Hit(PlayerControllerManager& by, PlayerControllerManager& victim, const Blow& blow) override;
  void Heal(PlayerControllerManager& fighter, float change) override;
  void Fall(PlayerControllerManager& fighter, int killer, int weapon) override;
  void Bite(PlayerControllerManager&, int, int, float) override {}  // there are no monsters
  void Leave() override;

  enum Deed : int16_t { Hits = 100, Heals, Falls, Wishes, Leaves };
  void Happen(PlayerInfo& by, const std::vector<int16_t>& deed);  // on every client; one of them decides

 private:
  void EndHere() override;
  void LetOutWhoLeft();

  std::map<int, float> healed;  // by role, since it was told
  std::set<int> left;           // for good
  double next = 0;              // real seconds
};
