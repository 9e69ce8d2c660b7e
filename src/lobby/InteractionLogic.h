// Gestures of players in the walkable lobby.
#pragma once

class Json;

class InteractionLogic {
 public:
  static void DoInteraction(const Json& push);
};
