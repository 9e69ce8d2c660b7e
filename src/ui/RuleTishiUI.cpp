/*
 * Opens the help text of a rule in a window whose height follows the text. A question mark in
 * another window carries the rule's id and opens it on a click.
 */
#include "ui/RuleTishiUI.h"

#include "data/TextRows.h"
#include "engine/ui/widgets.h"
#include "ui/UITool.h"

static const RegisterComponent<RuleTishiUIMono> view;
static const RegisterComponent<WenHaoMono> questionMark;

void RuleTishiUI::Show(int Rule_ID) {
  Open("textthshi", [=](RuleTishiUI& window) { window.rule_ID = Rule_ID; });
}

void RuleTishiUI::OnStarted() {
  constexpr float Frame = 84, Lowest = 200, Highest = 430;
  // Must come before the measuring below, which reads the height of this text.
  UITool::SetScrolledText(View->Rule_Text->Get<Text>(), Ruleread::TextOf(rule_ID));
  const float text = View->Rule_Text->Object().GetRect()->Size().y;
  // A text 300 high gives 384; one of 50 ends at 200, one of 400 at 430.
  Object().Find("Root")->GetRect()->SetHeight(std::clamp(text + Frame, Lowest, Highest));
  View->CloseBtn->BindClick([this] { Close(); });
  View->BackBtn->BindClick([this] { Close(); });
}

void WenHaoMono::OnClickWenHao() { RuleTishiUI::Show(mRuleId); }

void WenHaoMono::OnStarted() {
  UIItem().BindClick([this] { OnClickWenHao(); });
}
