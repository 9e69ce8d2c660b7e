// New achievements, one after the other.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

class GameObject;

class FightResultCjMono : public UIMonoBase {
 public:
  Ref<SceneObject> TopLeft, Achieve;
  Ref<UIWrapper> Icon, Sure;
  Ref<Text> Name, Desc, Points;
  FIELDS_AFTER(UIMonoBase, TopLeft, Achieve, Icon, Sure, Name, Desc, Points)
};

class FightResultCj2 : public UISingletonMono<FightResultCj2, FightResultCjMono> {
 public:
  // By their ids. Without any the next page comes at once.
  static void Show(std::vector<int> achievements, std::function<void()> next);
  void OnStarted() override;

 private:
  Routine ShowAchieve();
  Routine SetAchieve(int id);
  std::vector<int> _achieveList;
  std::function<void()> callBack;
};

// The same page for what a fight server tells.
class FightResultCj {
 public:
  static void Show(const GameObject& content, std::function<void()> next);
};
