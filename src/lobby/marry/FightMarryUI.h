// A match is looked for: for how long already, and a way to stop that.
#pragma once

#include "ui/UILogic.h"

class Text;

class FightMarryUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> ExcBtn;
  Ref<Text> Time;
  FIELDS_AFTER(UIMonoBase, ExcBtn, Time)
};

class FightMarryUI : public UISingletonMono<FightMarryUI, FightMarryUIMono> {
 public:
  static void Show();
  void OnStarted() override;
  void OnFrame() override;

  float nowtime = 0;  // seconds since it opened
};
