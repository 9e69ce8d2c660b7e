#include "lobby/MapListUI.h"

#include "data/ArtResource.h"
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/render/texture.h"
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
  for (size_t i = 0; i < row.StarImages.size(); ++i) row.StarImages[i]->SetShow(static_cast<int>(i) < count);
}

}  // namespace

void MapListUI::Show(std::vector<Json> ugcMapList) {
  Open("maplist", [maps = std::move(ugcMapList)](MapListUI& window) { window.ugcMapList = maps; }, {.once = true});
}

void MapListUI::OnStarted() {
  View->CloseBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  Init();
  OpenAnimation();
  View->Root->GetOrAdd<UIWrapper>()->OpenAnimation();
}

void MapListUI::Init() {
  if (!ugcMapList.empty()) {
    View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& go, int index) {
      LoadugcListItem(ugcMapList[static_cast<size_t>(index)], *go->Get<MapListItemMono>());
    });
    return View->Content->Init(static_cast<int>(ugcMapList.size()));
  }
  const RoomInfo& room = *GameCache::RoomInfo;
  for (const GameMap& map : GameCache::Map)
    if (map.Type == static_cast<int>(room.MFightStyle())) mapList.push_back(&map);
  std::ranges::sort(mapList, {}, [](const GameMap* map) { return std::pair(map->Level, map->ID); });
  View->Content->SetOnInitializeItem([this](const Ref<SceneObject>& go, int index) {
    LoadListItem(*mapList[static_cast<size_t>(index)], *go->Get<MapListItemMono>());
  });
  View->Content->Init(static_cast<int>(mapList.size()));
}

void MapListUI::LoadListItem(const GameMap& map, MapListItemMono& row) {
  const bool open = GameCache::GameUserInfo->roleInfo->level >= map.Level;
  row.mapName->Set(map.Name);
  row.mapImage->SetSprite(UIService::GetUISprite(ArtUrl(map.Revealmap)));
  ShowStars(row, map.Star);
  row.Lock->SetShow(!open);
  row.Lock_Grade->Set(std::to_string(map.Level));
  row.UIItem().SetButtonEnable(open);
  row.UIItem().BindClick([this, id = map.ID] { Choose(id); });
}

void MapListUI::LoadugcListItem(const Json& map, MapListItemMono& row) {
  const std::string name = map["name"].String(), shown = Plain(name);
  row.mapName->Set(shown);
  row.Lock->Hide();
  ShowStars(row, map["star"].Int());
  row.mapImage->Object().SetActive(false);
  DeviceIO::FetchPicture(row, name, [&row, shown](std::shared_ptr<Texture> picture) {
    if (row.mapName->text != shown) return;  // it shows another map by now
    row.mapImage->SetSprite(Sprite::Of(std::move(picture)));
    row.mapImage->Object().SetActive(true);
  });
  row.UIItem().BindClick([this, id = map["id"].Int()] { Choose(id); });
}

void MapListUI::Choose(int map) {
  ServerAPI::RoomCmdOpr(CmdRoom::ChangeRoomInfo, Json::Of({{"map", map}}), {*this, [this](const Reply& reply) {
                                                                              if (reply) Close();
                                                                            }});
}
