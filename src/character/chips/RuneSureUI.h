// One chip before something is done with it, and how many of them to sell.
#pragma once

#include "data/Role.h"
#include "ui/UILogic.h"

class InputField;

class RuneSureMono : public UIMonoBase {
 public:
  Ref<Image> Icon;
  Ref<Text> Name, Grade, Pro, mButtonText;
  std::vector<Ref<SceneObject>> Stars;
  Ref<UIWrapper> mClose, Button;
  FIELDS_AFTER(UIMonoBase, Icon, Name, Grade, Pro, mButtonText, Stars, mClose, Button)
};

class RuneSureUI : public UISingletonMono<RuneSureUI, RuneSureMono> {
 public:
  enum Kind { Wear = 1, TakeOff, PutIn, Sell };  // what the button says
  // One that he owns, or else one that he wears.
  static void Show(int tp, const CharacterItem& ci, const CharacterRune& cr, std::function<void()> callBack);
  void OnStarted() override;

 private:
  int type = Wear;
  CharacterItem cItem;
  CharacterRune cRune;
  std::function<void()> btnAction;
};

class SaleBagItemMono : public UIMonoBase {
 public:
  Ref<InputField> InputNum;
  Ref<UIWrapper> Reduce, Add, OK, Cancel;
  Ref<Text> Msg;
  FIELDS_AFTER(UIMonoBase, InputNum, Reduce, Add, OK, Cancel, Msg)
};

class SaleBagItemUI : public UISingletonMono<SaleBagItemUI, SaleBagItemMono> {
 public:
  static void Show(const RoleItem& chaItem, std::function<void()> action);
  void OnStarted() override;

 private:
  void SetNumber(int next);
  void Sell();
  RoleItem chaItem;
  int num = 1;
  std::function<void()> action;
};
