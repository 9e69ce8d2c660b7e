// One line of news on the fight's screen. It stays for a while, at most until the fight is over; newer ones push it up.
#pragma once

#include "ui/UILogic.h"

class FightLine : public UISingleton<FightLine> {
 public:
  struct Column {
    Vec2 anchor, place;  // of the newest line, as a share of the screen and from there
    size_t most;
    std::vector<Ref<FightLine>> lines;  // oldest first
  };
  // What it says may depend on how many there are with it.
  using Words = std::function<std::string(size_t lines)>;
  static void Show(Column& column, Words words);
  void OnFrame() override;

 private:
  static bool IsOver();
  void Join(Column& column, const Words& words);
  void SlideIn();
};
