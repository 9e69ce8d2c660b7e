// What a fight brought: experience, perhaps a new level, and rewards.
#pragma once

#include "engine/base/json.h"
#include "ui/UILogic.h"

class CountingBar;
class Text;

class FightResultExpMono : public UIMonoBase {
 public:
  Ref<Text> Grade, Gain;
  Ref<CountingBar> Bar;
  Ref<SceneObject> LVBg, Rise;
  Ref<UIWrapper> Back;
  std::vector<Ref<UIWrapper>> Items;
  FIELDS_AFTER(UIMonoBase, Grade, Gain, Bar, LVBg, Rise, Back, Items)
};

class FightResultExp2 : public UISingletonMono<FightResultExp2, FightResultExpMono> {
 public:
  static void Show(const Json& settlement, std::function<void()> next);
  void OnStarted() override;

 private:
  void ShowExpAndStep();
  void LevelUp(int carried);
  void GetReward();
  Json _content;
  std::function<void()> callBack;
};
