// What a fight brought: experience, perhaps a new level, and rewards.
#pragma once

#include "engine/base/json.h"
#include "engine/base/names.h"
#include "ui/UILogic.h"

ENUM(AdditionType, 道具加成 = 1, 双倍活动加成, 战队加成)  // bonuses: cards, the hour that counts double, the guild

class AdditionShowUI;
class CountingBar;
class Text;

class FightResultExpMono : public UIMonoBase {
 public:
  Ref<Text> Grade, Gain, Next;
  Ref<CountingBar> Bar;
  Ref<SceneObject> LVBg;   // where the level stands
  Ref<SceneObject> Gleam;  // round it, from when the bar moves
  Ref<UIWrapper> Back;
  Ref<AdditionShowUI> ExAddition, MoneyAddition;
  std::vector<Ref<UIWrapper>> Items;
  FIELDS_AFTER(UIMonoBase, Grade, Gain, Next, Bar, LVBg, Gleam, Back, ExAddition, MoneyAddition, Items)
};

class FightResultExp2 : public UISingletonMono<FightResultExp2, FightResultExpMono> {
 public:
  static void Show(const Json& settlement, std::function<void()> next);
  void OnStarted() override;
  void GetAddition();  // shows the bonuses that are in it
  // What the badge tells of a bonus that is no card's; 0.1 is 10 %.
  static std::string GetAdditionMsg(AdditionType type, float value);

 private:
  void ShowExpAndStep();
  void LevelUp(int carried);
  void ShowNext();
  void GetReward();
  Json _content;
  std::function<void()> callBack;
};
