// New achievements, one after the other.
#pragma once

#include "engine/ui/widgets.h"
#include "ui/UILogic.h"

class GameObject;
struct Item;

class FightResultCjMono : public UIMonoBase {
 public:
  Ref<SceneObject> TopLeft, LVBg;  // which effects lie over
  Ref<SceneObject> Achieve, Item;  // the lines, and the first of them, which is copied
  Ref<UIWrapper> Icon, Sure;
  Ref<Text> Name, Desc;
  FIELDS_AFTER(UIMonoBase, TopLeft, LVBg, Achieve, Item, Icon, Sure, Name, Desc)
};

class FightResultCj2 : public UISingletonMono<FightResultCj2, FightResultCjMono> {
 public:
  // By their ids. Without any the next page comes at once.
  static void Show(std::vector<int> achievements, std::function<void()> next);
  void OnStarted() override;
  // A line of what it brought: something to wear by its id `iParam`, or money. False, with no line, for anything else.
  bool CreateIconItem(const Item& it, int iValue, int iParam);
  void ChangeEffect();  // as for a new level

 private:
  Routine ShowAchieve();
  Routine SetAchieve(int id);
  Ref<UIWrapper> LoadItem();  // slides in below the others
  std::vector<Ref<UIWrapper>> UIList;
  float itemHeigt = 0;  // where the next one goes
  std::vector<int> _achieveList;
  std::function<void()> callBack;
};

// The same page for what a fight server tells.
class FightResultCj {
 public:
  static void Show(const GameObject& content, std::function<void()> next);
};
