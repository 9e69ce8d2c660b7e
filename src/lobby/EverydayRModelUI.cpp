#include "lobby/EverydayRModelUI.h"

#include "core/GameCache.h"
#include "core/PrefsService.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<EveryDayModelItemMono> tile;
static const RegisterComponent<EverydayRModelUIMono> view;

// Everybody counts as told, or a fight would end his room: the way back asks whether the modes are still the same.
bool EverydayRModelUI::IsNews() {
  constexpr int Beginner = 4;  // level; he has enough to learn
  const bool changed = !GameCache::daymodel.empty() && GameCache::olddaymodel != GameCache::daymodel;
  GameCache::olddaymodel = GameCache::daymodel;
  if (!changed || GameCache::GameUserInfo->roleInfo->level <= Beginner) return false;
  const std::string toggles = PrefsService::GetIsDayModelTog();
  const bool sameAsLast = PrefsService::GetDayModel() == GameCache::daymodel;
  if (sameAsLast && UITool::GetDayModelIDandIson(toggles)) return false;
  PrefsService::SetDayModel(GameCache::daymodel);
  PrefsService::SetIsDayModelTog(UITool::SetDayModelIDandIson(sameAsLast ? toggles : "", Role::OwnId(), false));
  return true;
}

void EverydayRModelUI::ShowModes() {
  for (size_t i = 0; i < View->mModelIten.size(); ++i) {
    const EveryDayModelItemMono& item = *View->mModelIten[i];
    item.Object().SetActive(i < GameCache::RoomMode.size());
    if (i >= GameCache::RoomMode.size()) continue;
    const BattlePatternData mode = BattlePatternData::Of(GameCache::RoomMode[i]);
    item.mModelIcon->SetSprite(UIService::GetUISprite(mode.TodaysPicture()));
    item.mName->Set(mode.TodaysName());
    item.UIItem().BindClick([style = mode.ID] { UITool::GotoMode(style); });
  }
}

void EverydayRModelUI::OnStarted() {
  ShowModes();
  View->mCloseBtn->BindClick([this] { Close(); });
  const std::string toggles = PrefsService::GetIsDayModelTog();
  View->mToggle->Set(UITool::GetDayModelIDandIson(toggles));
  View->mToggle->changed.Add(*this, [toggles](bool on) {
    PrefsService::SetIsDayModelTog(UITool::SetDayModelIDandIson(toggles, Role::OwnId(), on));
  });
}
