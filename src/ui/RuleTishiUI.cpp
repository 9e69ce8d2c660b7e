#include "ui/RuleTishiUI.h"

#include "engine/base/log.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<RuleTishiUIMono> view;
static const RegisterComponent<WenHaoMono> questionMark;

// One line per part between "&" signs.
static std::string RuleText(int) {
  Pending("RuleText");
  return {};
}

void RuleTishiUI::Show(int Rule_ID) {
  Open("textthshi", [=](RuleTishiUI& window) { window.rule_ID = Rule_ID; });
}

void RuleTishiUI::OnStarted() {
  View->Rule_Text->SetText(RuleText(rule_ID));
  // The scrolled sheet is as long as its text.
  const Ref<Text> text = View->Rule_Text->Get<Text>();
  const float height = text->Measure().y + 20;
  text->Object().GetRect()->SetHeight(height);
  if (const Ref<ScrollView> scroll = text->Object().GetAbove<ScrollView>()) scroll->content->SetHeight(height);
  View->CloseBtn->BindClick([this] { Close(); });
  View->BackBtn->BindClick([this] { Close(); });
}

void WenHaoMono::OnStarted() {
  Object().GetOrAdd<UIWrapper>()->BindClick([this] { OnClickWenHao(); });
}
