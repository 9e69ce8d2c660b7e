// What to play: a match, one of the day's modes, a room of one's own, or a training.
#pragma once

#include "core/GameEnums.h"
#include "ui/UILogic.h"

class Image;
class Text;

class FightModeSelUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn, Back, MatchBtn, UserDefinedBtn, TrainBtn;
  std::vector<Ref<UIWrapper>> DayModes;  // tiles with "Picture", "Name" and "Brawl"
  FIELDS_AFTER(UIMonoBase, CloseBtn, Back, MatchBtn, UserDefinedBtn, TrainBtn, DayModes)
};

class FightModeSelUI : public UISingletonMono<FightModeSelUI, FightModeSelUIMono> {
 public:
  static void Show() { Open("fightmodesel", {}, {.once = true}); }
  void OnStarted() override;

 private:
  void Choose(FightStyle style);
};
