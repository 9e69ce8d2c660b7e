/*
 * Lists fight styles, marks the current one and reports the chosen one to the caller. Show puts
 * its arguments into the window, and OnStarted builds the rows from them, so they must be there
 * before it runs.
 */
#include "lobby/ModeMenu.h"

#include "data/MapRows.h"
#include "engine/ui/widgets.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<RoomModelItemMono> row;
static const RegisterComponent<ModeMenuMono> view;

void RoomModelItemMono::Fill(FightStyle style, bool selected) const {
  const BattlePatternData mode = BattlePatternData::Of(static_cast<int>(style));
  ModelText->Set(mode.TodaysName());
  ModelIcon->SetSprite(UIService::GetUISprite(mode.TodaysIcon()));
  SelectImg->SetShow(selected);
}

void ModeMenu::Show(std::vector<FightStyle> styles, FightStyle current, Chosen chosen) {
  Open("modemenu",
       [=, styles = std::move(styles), chosen = std::move(chosen)](ModeMenu& window) {
         window.styles = styles;
         window.current = current;
         window.chosen = chosen;
       },
       {.once = true});
}

void ModeMenu::OnStarted() {
  for (const Ref<UIWrapper>& close : {View->Close, View->Back}) close->BindClick([this] { Close(); });
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& node, int index) {
    const FightStyle style = styles[static_cast<size_t>(index)];
    node->Get<RoomModelItemMono>()->Fill(style, style == current);
    node->GetOrAdd<UIWrapper>()->BindClick([this, style] {
      // The callback belongs to the window, so it is called before Close.
      chosen(style);
      Close();
    });
  });
  constexpr float Frame = 82, Row = 70, Highest = 420;
  // Two styles share a row, rounded up: 5 styles make 3 rows and a height of 82 + 210 = 292. From
  // 9 styles on, 5 rows would need 432, and the limit of 420 holds.
  const float rows = static_cast<float>((styles.size() + 1) / 2);
  Object().Find("Bg")->GetRect()->SetHeight(std::min(Highest, Frame + Row * rows));
  View->Content->Init(static_cast<int>(styles.size()));
}
