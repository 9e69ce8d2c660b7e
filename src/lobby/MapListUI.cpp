/*
 * Fills a scrolling list with maps and sends the chosen one to the server as the room's new map.
 * Init decides between two sources: the player-made maps handed to Show, or the table's maps of
 * the room's fight style. Each source has its own function to fill a row, and both bind the row's
 * press to Choose.
 */
#include "lobby/MapListUI.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/render/texture.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "modes/usermaps/DeviceIO.h"
#include "net/ServerAPI.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<MapListItemMono> item;
const RegisterComponent<MapListUIMono> view;
const Screens::Is screen("MapListUI", [](int) { MapListUI::Show(); });

void ShowStars(const MapListItemMono& row, int count) {
  // With a count of 3, the images 0 to 2 are shown and the others hidden.
  for (size_t i = 0; i < row.StarImages.size(); ++i) row.StarImages[i]->SetShow(static_cast<int>(i) < count);
}

}  // namespace

void MapListUI::Show(std::vector<Json> ugcMapList) {
  // The list has to be in the window before OnStarted, since Init chooses the source by whether it
  // is empty.
  Open("maplist", [maps = std::move(ugcMapList)](MapListUI& window) { window.ugcMapList = maps; }, {.once = true});
}

void MapListUI::OnStarted() {
  const Ref<UIWrapper> root = View->Root->GetOrAdd<UIWrapper>();
  View->CloseBtn->BindClick([this, root] {
    Tween::FadeGroup(Object(), 0, 0.3f);
    // The window closes only when the root's animation has ended; the fade runs alongside it.
    root->CloseAnimation([this] { Close(); });
  });
  Init();
  OpenByFade(0.3f);
  root->OpenAnimation();
}

void MapListUI::ShowPicture(Image& picture, const GameMap& map) {
  // A map whose picture isn't in the resource table is logged, and the image keeps the sprite it
  // has.
  if (GameCache::ArtResource.Contains(map.Revealmap))
    picture.SetSprite(UIService::GetUISprite(ArtUrl(map.Revealmap)));
  else
    Debuger::LogError("资源不存在：{}{}", map.Name, map.Revealmap);
}

void MapListUI::Init() {
  if (!ugcMapList.empty()) {
    Debuger::Log("SearchUgcMap{}", ugcMapList.size());
    // Rows ask for their map by index, so the list must keep its order and size while the window
    // is open.
    View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& go, int index) {
      LoadugcListItem(ugcMapList[static_cast<size_t>(index)], *go->Get<MapListItemMono>());
    });
    return View->Content->Init(static_cast<int>(ugcMapList.size()));
  }
  const RoomInfo& room = *GameCache::RoomInfo;
  for (const GameMap& map : GameCache::Map)
    if (map.Type == static_cast<int>(room.MFightStyle())) mapList.push_back(&map);
  Debuger::Log("count{}", mapList.size());
  // By level, then by ID: level 5 with ID 9, level 1 with ID 12 and level 5 with ID 3 come out as
  // 12, 3, 9.
  std::ranges::sort(mapList, {}, [](const GameMap* map) { return std::pair(map->Level, map->ID); });
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& go, int index) {
    LoadListItem(*mapList[static_cast<size_t>(index)], *go->Get<MapListItemMono>());
  });
  View->Content->Init(static_cast<int>(mapList.size()));
}

void MapListUI::LoadListItem(const GameMap& map, MapListItemMono& row) {
  Debuger::Log("Name{}", map.Name);
  // The map's own level is enough: one of level 10 is locked at 9 and open at 10.
  const bool open = GameCache::GameUserInfo->roleInfo->level >= map.Level;
  row.Object().SetName(Format("MapName{}", map.MapSID));
  row.mapName->Set(map.Name);
  ShowPicture(*row.mapImage, map);
  ShowStars(row, map.Star);
  row.Lock->SetShow(!open);
  row.Lock_Grade->Set(std::to_string(map.Level));
  // Set both ways, because a row may have shown another map before.
  row.UIItem().SetButtonEnable(open);
  row.UIItem().BindClick([this, id = map.ID] { Choose(id); });
}

void MapListUI::LoadugcListItem(const Json& map, MapListItemMono& row) {
  const std::string name = map["name"].String(), shown = Plain(name);
  row.mapName->Set(shown);
  row.Lock->Hide();
  ShowStars(row, map["star"].Int());
  // Hidden until the new picture is there, so that a reused row doesn't show the previous map's.
  row.mapImage->Object().SetActive(false);
  // The picture is asked for by the raw name, while the label's plain text serves to recognise the
  // row's map.
  DeviceIO::FetchPicture(row, name, [&row, shown](std::shared_ptr<Texture> picture) {
    if (row.mapName->text != shown) return;  // it shows another map by now
    row.mapImage->SetSprite(Sprite::Of(std::move(picture)));
    row.mapImage->Object().SetActive(true);
  });
  row.UIItem().BindClick([this, id = map["id"].Int()] { Choose(id); });
}

void MapListUI::Choose(int map) {
  ServerAPI::RoomCmdOpr(CmdRoom::ChangeRoomInfo, Json::Of({{"map", map}}), {*this, [this](const Reply& reply) {
                                                                              // After a refusal the window stays open for another
                                                                              // choice.
                                                                              if (reply) Close();
                                                                            }});
}
