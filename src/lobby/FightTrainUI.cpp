#include "lobby/FightTrainUI.h"

#include "data/TextRows.h"
#include "engine/ui/widgets.h"
#include "fight/flow/MapAction.h"
#include "lobby/FightGameList.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

namespace {

const RegisterComponent<FightTrainUIMono> view;
const Screens::Is trainings("FightTrainUI", [](int) { FightTrainUI::Show(FightTrainUI::Kind::Training); }),
    fights("SelectFightModelUI", [](int) { FightTrainUI::Show(FightTrainUI::Kind::Fight); });

struct Choice {
  const char *name, *picture;
  const char* text;  // null: the rule of that number
  int rule;
  void (*go)();
};
struct Row {
  const char* title;
  std::vector<Choice> choices;
};
const Row Rows[] = {
    {"训练",
     {{"新手训练", "hat_pirate", "新手训练关卡，潘妮指引", 0, [] { Screens::Open("NewerTrainUI"); }},
      {"跑酷训练", "shoes_running", "翻墙、潜行、跳跃，一路跑到最高处", 0, [] { Screens::Open("GuiderStart"); }},
      {"打靶场", "monster_dummy", "随时换一把武器，对着靶子练习瞄准", 0, [] { Screens::Open("ShootingRange"); }}}},
    {"竞技赛说明",
     {{"竞技赛", "func_arena", nullptr, 103, [] { FightGameList::Show(false); }},
      {"战阶赛", "func_rank", nullptr, 104, [] { MapAction::EnterZhanJieScene(); }}}},
};

}  // namespace

void FightTrainUI::Show(Kind kind) {
  Open("fighttrainui", [kind](FightTrainUI& window) { window.kind = kind; }, {.once = true});
}

void FightTrainUI::OnStarted() {
  const Row& row = Rows[static_cast<size_t>(kind)];
  View->Back->BindClick([this] { Close(); });
  View->Title->Set(row.title);
  constexpr float Card = 296, Margin = 48;
  View->Panel->GetRect()->SetWidth(Card * static_cast<float>(row.choices.size()) + Margin);
  for (size_t i = 0; i < View->choices.size(); ++i) {
    UIWrapper& card = *View->choices[i];
    card.SetShow(i < row.choices.size());
    if (!card.IsShow()) continue;
    const Choice& choice = row.choices[i];
    card["Name"]->SetText(choice.name);
    card["Picture"]->SetSprite(UIService::GetUISprite(choice.picture));
    card["Text"]->SetText(choice.text ? choice.text : Replace(Ruleread::TextOf(choice.rule), "%", " "));
    card.BindClick([this, go = choice.go] {
      Close();
      go();
    });
  }
}
