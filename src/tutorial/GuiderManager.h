// Picks and runs the steps of the tutorial.
#pragma once

class GuiderManager {
 public:
  static void Clear();  // forgets the steps under way
};
