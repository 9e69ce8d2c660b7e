/*
 * Lists fight styles in a panel that hangs below the button that opened it. Show stores the
 * button, the styles and the callback in the window; OnStarted then binds the rows, and DropDown
 * sizes and places the panel from that state.
 */
#include "lobby/ModelSelect.h"

#include "data/FightRules.h"
#include "data/MapRows.h"
#include "engine/ui/widgets.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

static const RegisterComponent<RoomModelItemMono> row;
static const RegisterComponent<ModelSelectMono> view;

void RoomModelItemMono::Fill(const std::string& name, FightStyle style, bool selected) const {
  constexpr Colour Chosen = Colour::Bytes(249, 243, 183), Usual{1, 1, 1, 1};
  ModelText->Set(name);
  ModelText->SetColour(selected ? Chosen : Usual);
  ModelIcon->SetSprite(UIService::GetUISprite(BattlePatternData::Of(static_cast<int>(style)).TodaysIcon()));
  SelectImg->SetShow(selected);
}

void ModelSelect::Show(UIWrapper& button, std::vector<FightStyle> styles, FightStyle current, Chosen chosen,
                       bool inRoom) {
  Open("modemenu",
       [=, button = Ref(button.Object()), styles = std::move(styles), chosen = std::move(chosen)](ModelSelect& window) {
         window.button = button;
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
      // The callback decides: if it returns false, the list stays open for another choice.
      if (chosen(style)) Close();
    });
  });
  DropDown();
  View->Content->Init(static_cast<int>(styles.size()));
}

// From three rows on it scrolls.
void ModelSelect::DropDown() {
  constexpr float Frame = 70, Row = 120, Highest = 430;
  // Two styles give 70 + 240 = 310. Three would give 430, which is just the fixed height, so the
  // panel doesn't jump there.
  const float height = styles.size() < 3 ? Frame + Row * static_cast<float>(styles.size()) : Highest;
  Vec3 corners[4];
  button->GetRect()->WorldCorners(corners);
  // The middle between two corners of the button, taken relative to the window's own position.
  const Vec2 below = Vec2(corners[0] + corners[3]) / 2.0f - Vec2(Position());
  View->ModelSelBg->SetHeight(height);
  // The panel is placed by its middle, hence half its height further down: from -50 with a height
  // of 310 to -205.
  View->ModelSelBg->SetAnchoredPosition(below - Vec2(0, height / 2));
}
