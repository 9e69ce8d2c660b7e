/*
 * Turns a rise in level into a run of pop-ups. Announce compares the level with the one it
 * remembers, writes the opened maps as text and passes that to Show, which parses it back into
 * picture numbers and opens the window. OnStarted shows the first picture; each press of Sure
 * brings the next, or ends the run with the callback.
 */
#include "character/profile/UpgradeUI.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "ui/Screens.h"
#include "ui/UIService.h"

namespace {

const RegisterComponent<UpgradeUIMono> view;
const Screens::Is screen("UpgradeUI", [](int) { UpgradeUI::Announce(); });

constexpr std::string_view Map = "1";  // the one kind of entry

// Many kinds of fights share a place and its picture. It has its name, and its level, from turf fights.
const GameMap* MapOf(int picture) {
  // Without a turf row the first match stays; a turf row replaces what was found, so the last of
  // several wins. Null when no row has the picture.
  const GameMap* found = nullptr;
  for (const GameMap& map : GameCache::Map)
    if (map.Revealmap == picture && (!found || map.Type == static_cast<int>(FightStyle::占地))) found = &map;
  return found;
}

}  // namespace

void UpgradeUI::Show(std::string_view opened, std::function<void()> callBack) {
  constexpr size_t Most = 2;
  const auto entries = Split(opened, ",，");
  std::vector<int> pictures;
  // Most limits the entries read, not the maps accepted: when one of the first two is malformed or
  // unknown, a third does not take its place.
  for (size_t i = 0; i < std::min(entries.size(), Most); ++i)
    if (const auto parts = Split(entries[i], ":："); parts.size() == 2 && parts[0] == Map && MapOf(ToInt(parts[1])))
      pictures.push_back(ToInt(parts[1]));
  if (pictures.empty()) return callBack ? callBack() : void();
  Debuger::Log("----lvOpenSplit.Length:{}", entries.size());
  // Captured by value, so filling the window does not depend on locals of Show.
  Open("upgradeui", [=](UpgradeUI& window) { window.pictures = pictures, window.callBack = callBack; }, {.once = true});
}

void UpgradeUI::Announce() {
  static struct {
    int role, level;
  } told{};
  const int role = Role::OwnId(), level = GameCache::GameUserInfo->roleInfo->level;
  // For another role than the remembered one, the current level counts as the earlier one and
  // nothing is announced. The same role going from 4 to 6 gets maps of levels 5 and 6.
  const int before = told.role == role ? told.level : level;
  told = {role, level};
  std::string opened;
  for (const GameMap& map : GameCache::Map)
    if (map.Level > before && map.Level <= level && MapOf(map.Revealmap) == &map)
      opened += Format("{}{}:{}", opened.empty() ? "" : ",", Map, map.Revealmap);
  Show(opened, {});
}

void UpgradeUI::OnStarted() {
  constexpr float Gap = 0.5f;
  View->Sure->BindClick([this] {
    // ShowNext takes a picture off the list before showing it, so an empty list means that the
    // last one is on screen.
    if (pictures.empty()) {
      if (callBack) callBack();
      return Close();
    }
    View->Bg->SetActive(false);
    After(Gap, [this] { ShowNext(); });
  });
  ShowNext();
}

void UpgradeUI::ShowNext() {
  const int picture = pictures.front();
  pictures.erase(pictures.begin());
  // Not null, because Show kept only pictures for which MapOf found a row.
  View->Name->Set(MapOf(picture)->Name);
  View->Icon->SetSprite(UIService::GetUISprite(ArtUrl(picture)));
  View->Bg->SetActive(true);
  Tween::Scale(View->Bg, 1, 0.3f).From(0.6f).Ease(OutBack);
}
