// The kinds of one thing to choose between, each with a word on what it is: trainings, or fights.
#pragma once

#include "ui/UILogic.h"

class Text;

class FightTrainUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back;
  std::vector<Ref<UIWrapper>> choices;  // with "Name" and "Text"
  Ref<Text> Title;
  Ref<SceneObject> Panel;
  FIELDS_AFTER(UIMonoBase, Back, choices, Title, Panel)
};

class FightTrainUI : public UISingletonMono<FightTrainUI, FightTrainUIMono> {
 public:
  enum class Kind : uint8_t { Training, Fight };
  static void Show(Kind kind);
  void OnStarted() override;

 private:
  Kind kind = Kind::Training;
};
