/*
 * Shows the day's fight modes as tiles and decides whether they are worth showing unasked. IsNews
 * compares the list in GameCache with the one it saw at its last call and with the one in the
 * preferences. The window reads GameCache::RoomMode for its tiles and writes the player's toggle
 * back to those preferences, where the next IsNews finds it.
 */
#include "lobby/EverydayRModelUI.h"

#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/PrefsService.h"
#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<EveryDayModelItemMono> tile;
static const RegisterComponent<EverydayRModelUIMono> view;

// The fewer there are, the larger they are.
static void Place(SceneObject& tile, size_t index, size_t count) {
  // The index must be below count, as each table has just as many places as its name says. A
  // single tile needs no table and stands in the middle at full size.
  constexpr Vec2 Two[] = {{-130, 0}, {130, 0}}, Three[] = {{-145, 20}, {145, 20}, {0, -73}},
                 Four[] = {{-108, 42}, {108, 42}, {-108, -80}, {108, -80}};
  const Vec2* const places = count == 2 ? Two : count == 3 ? Three : count == 4 ? Four : nullptr;
  tile.SetLocalPosition(places ? Vec3(places[index], 0) : Vec3(0));
  tile.SetLocalScale(count == 3 ? 0.8f : count == 4 ? 0.6f : 1);
}

// Everybody counts as told, or a fight would end his room: the way back asks whether the modes are still the same.
bool EverydayRModelUI::IsNews() {
  constexpr int Beginner = 4;  // level; he has enough to learn
  const bool changed = !GameCache::daymodel.empty() && GameCache::olddaymodel != GameCache::daymodel;
  // Taken over before any of the returns, so a second call with the same list finds no change and
  // answers false.
  GameCache::olddaymodel = GameCache::daymodel;
  if (!changed || GameCache::GameUserInfo->roleInfo->level <= Beginner) return false;
  const std::string toggles = PrefsService::GetIsDayModelTog();
  const bool sameAsLast = PrefsService::GetDayModel() == GameCache::daymodel;
  if (sameAsLast && UITool::GetDayModelIDandIson(toggles)) return false;
  PrefsService::SetDayModel(GameCache::daymodel);
  // The stored toggles are carried on only while the list is the same; a choice made for other
  // modes doesn't hold for new ones.
  PrefsService::SetIsDayModelTog(UITool::SetDayModelIDandIson(sameAsLast ? toggles : "", Role::OwnId(), false));
  return true;
}

void EverydayRModelUI::Show(std::function<void()> callBack) {
  Open("everydayrmodelui", [callBack](EverydayRModelUI& window) { window.CloseCallBack = callBack; }, {.once = true});
}

void EverydayRModelUI::ShowModes() {
  const size_t count = GameCache::RoomMode.size();
  for (size_t i = 0; i < View->mModelIten.size(); ++i) {
    const EveryDayModelItemMono& item = *View->mModelIten[i];
    item.Object().SetActive(i < count);
    if (i >= count) continue;
    Place(item.Object(), i, count);
    const BattlePatternData mode = BattlePatternData::Of(GameCache::RoomMode[i]);
    // In this mode the day's picture goes to the weapon icon and the mode icon gets a fixed one;
    // in the others it goes to the mode icon.
    const bool hasWeapon = mode.ID == static_cast<int>(FightStyle::固定武器);
    item.mWeaponIcon->Object().SetActive(hasWeapon);
    if (hasWeapon) item.mWeaponIcon->SetSprite(UIService::GetUISprite(mode.TodaysPicture()));
    item.mModelIcon->SetSprite(UIService::GetUISprite(hasWeapon ? "10hdgg_btn07" : mode.TodaysPicture()));
    item.mName->Set(mode.TodaysName());
    item.UIItem().BindClick([style = mode.ID] { UITool::GotoMode(style); });
  }
}

void EverydayRModelUI::OnStarted() {
  ShowModes();
  View->mCloseBtn->BindClick([this] {
    Close();
    if (CloseCallBack) CloseCallBack();
  });
  const std::string toggles = PrefsService::GetIsDayModelTog();
  // Set before the listener is added, so showing the stored state can't be written back as a
  // choice of the player.
  View->mToggle->Set(UITool::GetDayModelIDandIson(toggles));
  View->mToggle->changed.Add(*this, [toggles](bool on) {
    PrefsService::SetIsDayModelTog(UITool::SetDayModelIDandIson(toggles, Role::OwnId(), on));
  });
}
