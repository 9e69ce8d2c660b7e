/*
 * Offers the ways to play and closes itself before it leads on to one. The match button and the
 * day's tiles end in Choose, which notes the style and enters the match scene; the other two open
 * the room list and the training screen.
 */
#include "lobby/FightModeSelUI.h"

#include "core/GameCache.h"
#include "data/FightRules.h"
#include "data/MapRows.h"
#include "engine/ui/widgets.h"
#include "fight/flow/MapAction.h"
#include "lobby/FightGameList.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

static const RegisterComponent<FightModeSelUIMono> view;
static const Screens::Is screen("FightModeSelUI", [](int) { FightModeSelUI::Show(); });

void FightModeSelUI::OnStarted() {
  for (const Ref<UIWrapper>& close : {View->CloseBtn, View->Back}) close->BindClick([this] { Close(); });
  View->MatchBtn->BindClick([this] { Choose(FightStyle::占地); });
  (*View->MatchBtn)["Picture"]->SetSprite(
      UIService::GetUISprite(BattlePatternData::Of(static_cast<int>(FightStyle::占地)).TodaysPicture()));
  View->UserDefinedBtn->BindClick([this] {
    Close();
    FightGameList::Show(false);
  });
  View->TrainBtn->BindClick([this] {
    Close();
    Screens::Open("FightTrainUI");
  });
  size_t shown = 0;
  for (const int mode : GameCache::RoomMode) {
    const auto style = static_cast<FightStyle>(mode);
    // 占地 has the match button and takes no tile. Because shown counts filled tiles and not modes,
    // skipping it leaves no gap; the second test keeps shown++ inside DayModes when there are more
    // modes than tiles.
    if (style == FightStyle::占地 || shown == View->DayModes.size()) continue;
    UIWrapper& tile = *View->DayModes[shown++];
    const BattlePatternData row = BattlePatternData::Of(mode);
    tile["Picture"]->SetSprite(UIService::GetUISprite(row.TodaysPicture()));
    tile["Name"]->SetText(row.TodaysName());
    tile["Brawl"]->SetShow(FightRules::Of(style).brawl);
    tile.BindClick([this, style] { Choose(style); });
  }
  for (size_t i = 0; i < View->DayModes.size(); ++i) View->DayModes[i]->SetShow(i < shown);
}

void FightModeSelUI::Choose(FightStyle style) {
  Close();
  // Noted before the scene changes, so whatever reads it there finds the new style.
  GameCache::CurSelectedFightStyle = style;
  MapAction::EnterMatchScene();
}
