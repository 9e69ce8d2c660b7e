#include "ui/RuleTishiUI.h"

#include "core/GameCache.h"
#include "data/TextRows.h"
#include "engine/ui/widgets.h"
#include "ui/UITool.h"

static const RegisterComponent<RuleTishiUIMono> view;
static const RegisterComponent<WenHaoMono> questionMark;

// One line per part between "&" signs.
static std::string RuleText(int id) {
  const Ruleread* const rule = GameCache::Ruleread.Find(id);
  if (!rule) return {};
  const std::vector<std::string_view> lines = Split(rule->Desc, "&");
  std::string text(lines[0]);
  for (size_t i = 1; i < lines.size(); ++i)
    if (!lines[i].empty()) text.append("\n").append(lines[i]);
  return text;
}

void RuleTishiUI::Show(int Rule_ID) {
  Open("textthshi", [=](RuleTishiUI& window) { window.rule_ID = Rule_ID; });
}

void RuleTishiUI::OnStarted() {
  UITool::SetScrolledText(View->Rule_Text->Get<Text>(), RuleText(rule_ID));
  View->CloseBtn->BindClick([this] { Close(); });
  View->BackBtn->BindClick([this] { Close(); });
}

void WenHaoMono::OnStarted() {
  Object().GetOrAdd<UIWrapper>()->BindClick([this] { OnClickWenHao(); });
}
