// Where the captains of robots jump to when a battle royale begins.
#pragma once

class Landings {
 public:
  // Beside boxes, where one can walk away from, and far from each other. Who stands too near to what a player chose by
  // now gives way to him. All clients of a fight choose the same places.
  static void Choose();
};
