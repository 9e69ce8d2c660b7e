// One line of news on the fight's screen. It stays for a moment, at most until the fight is over.
#pragma once

#include "ui/UILogic.h"

class FightLine : public UISingleton<FightLine> {
 public:
  // Where a kind of news stands. A newer line takes the place of the last one.
  struct Spot {
    Vec2 anchor, place;  // as a share of the screen, and from there
    float scale, life;   // seconds
    Ref<FightLine> line;
  };
  static void Show(Spot& spot, const std::string& words);
  void OnFrame() override;

 private:
  static bool IsOver();
  void Say(Spot& spot, const std::string& words);
};
