#include "lobby/ModelSelect.h"

#include "data/FightRules.h"
#include "data/MapRows.h"
#include "engine/ui/widgets.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<RoomModelItemMono> row;
static const RegisterComponent<ModelSelectMono> view;

void RoomModelItemMono::Fill(const std::string& name, FightStyle style, bool selected) const {
  ModelText->Set(name);
  ModelIcon->SetSprite(UIService::GetUISprite(BattlePatternData::Of(static_cast<int>(style)).TodaysIcon()));
  SelectImg->SetShow(selected);
}

void ModelSelect::Show(std::vector<FightStyle> styles, FightStyle current, Chosen chosen, bool inRoom) {
  Open("modemenu",
       [=, styles = std::move(styles), chosen = std::move(chosen)](ModelSelect& window) {
         window.styles = styles;
         window.current = current;
         window.chosen = chosen;
         window.inRoom = inRoom;
       },
       {.once = true});
}

void ModelSelect::OnStarted() {
  for (const Ref<UIWrapper>& close : {View->Close, View->Back}) close->BindClick([this] { Close(); });
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const FightStyle style = styles[static_cast<size_t>(index)];
    const std::string name =
        inRoom ? FightRules::Of(style).menu : BattlePatternData::Of(static_cast<int>(style)).TodaysName();
    node->Get<RoomModelItemMono>()->Fill(name, style, style == current);
    node->GetOrAdd<UIWrapper>()->BindClick([this, style] {
      chosen(style);
      Close();
    });
  });
  constexpr float Frame = 82, Row = 70, Highest = 420;
  const float rows = static_cast<float>((styles.size() + 1) / 2);
  Object().Find("Bg")->GetRect()->SetHeight(std::min(Highest, Frame + Row * rows));
  View->Content->Init(static_cast<int>(styles.size()));
}
