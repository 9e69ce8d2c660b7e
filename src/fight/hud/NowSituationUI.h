// How the running fight stands, fighter by fighter.
#pragma once

class NowSituationUI {
 public:
  static void Show();
};
