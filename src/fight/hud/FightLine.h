// One line of news on the fight's screen: it slides in, older ones of its kind rise, and a moment later it is gone.
#pragma once

#include "ui/UILogic.h"

class FightLine : public UISingleton<FightLine> {
 public:
  struct Kind {
    size_t most;                        // on the screen at once; then the oldest one goes
    Vec2 place;                         // units, from where the picture stands
    std::vector<Ref<FightLine>> lines;  // the oldest first
    size_t Shown();
  };
  static void Show(Kind& kind, std::function<std::string()> words);  // they may tell how many lines there are
  void OnFrame() override;

 private:
  static bool IsOver();
  void OnBegin(Kind& kind, const std::function<std::string()>& words);
  void InitTweener();  // it slides in
  void OtherCome();
  float posY = 0;  // where it rises to
};
