// One chip before something is done with it, and how many of them to sell.
#pragma once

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
  static void Show(Kind kind, int chip, std::function<void()> action);
  void OnStarted() override;

 private:
  Kind kind = Wear;
  int chip = 0;
  std::function<void()> action;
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
  static void Show(int chip, int owned, std::function<void()> sold);
  void OnStarted() override;

 private:
  void SetNumber(int next);
  void Sell();
  int chip = 0, owned = 0, num = 1;
  std::function<void()> sold;
};
