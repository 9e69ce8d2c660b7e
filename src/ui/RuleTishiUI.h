// The help text of a rule.
#pragma once

#include "ui/UILogic.h"

class RuleTishiUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, CloseBtn, Rule_Text;
  FIELDS_AFTER(UIMonoBase, BackBtn, CloseBtn, Rule_Text)
};

class RuleTishiUI : public UISingletonMono<RuleTishiUI, RuleTishiUIMono> {
 public:
  static void Show(int Rule_ID);
  void OnStarted() override;

 private:
  int rule_ID = 0;
};

// The question mark of a window: `<button components="WenHaoMono" mRuleId="104"/>`.
class WenHaoMono : public UIMonoBase {
 public:
  int mRuleId = 0;
  void OnClickWenHao();
  void OnStarted() override;
  FIELDS_AFTER(UIMonoBase, mRuleId)
};
