// The picture of a battle royale: the fighters, and which things have changed hands.
#pragma once

#include "data/CharacterRecords.h"
#include "fight/link/MightDownProtocol.h"

struct ChickDownProtocol : MightDownProtocol {
  std::vector<DTSItem> receiveDtsItemData;  // how some things stand now
  std::vector<int16_t> toSendServerClock;   // of groups of changes that the server wants confirmed

  ChickDownProtocol() { PlayerAndRobots.resize(ChickMaxUser); }
  bool FromBytes(const GameObject& record, FightStyle style) override;
  GameObject::Ptr ToObject(FightStyle style) const override;

 private:
  void Pass(auto& queue);
};
