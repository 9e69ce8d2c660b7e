// Two kinds of one thing, one above the other: trainings, or fights. A swipe brings the other one to the front. Beside
// them stand the player, how far he has come, and a word on what is in front.
#pragma once

#include "ui/UILogic.h"

class FightTrainUI : public UISingleton<FightTrainUI> {
 public:
  enum class Kind : uint8_t { Training, Fight };
  FightTrainUI() { UIType = UITypes::界面; }
  static void Show(Kind kind);
  void ChangeFightModel(Vec2 delta);  // which way the finger went; only up and down count

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ShowPerson();
  void ShowWords();
  Kind kind = Kind::Training;
  bool isLower = false;  // the lower one is in front
  bool isMove = false;
};
