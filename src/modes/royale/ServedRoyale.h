// A battle royale of several players. The fight server decides by its rule book; the own one follows it, and leads the
// robots that this client runs.
#pragma once

#include "fight/flow/Referee.h"
#include "modes/royale/DtsReferee.h"

struct ChickDownProtocol;

class ServedRoyale : public ServerReferee {
 public:
  using ServerReferee::ServerReferee;
  DtsReferee book;

  Routine Join() override;
  void EachFrame() override;
  void Fall(PlayerControllerManager& fighter, int killer, int weapon) override;
  void Bite(PlayerControllerManager&, int, int, float) override {}  // there are no monsters
  void Follow(const ChickDownProtocol& down);

 private:
  void EndHere() override;
};
