// The picture of a battle royale.
#pragma once

#include "fight/link/MightDownProtocol.h"

struct ChickDownProtocol : MightDownProtocol {
  ChickDownProtocol() { PlayerAndRobots.resize(ChickMaxUser); }
  bool FromBytes(const GameObject& record, FightStyle style) override;
  GameObject::Ptr ToObject(FightStyle style) const override;

 private:
  void Pass(auto& queue);
};
