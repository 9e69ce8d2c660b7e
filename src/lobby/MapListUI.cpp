#include "lobby/MapListUI.h"

#include "data/ArtResource.h"
#include "data/CmdRoom.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<MapListItemMono> item;
const RegisterComponent<MapListUIMono> view;
const Screens::Is screen("MapListUI", MapListUI::Show);

}  // namespace

void MapListUI::OnStarted() {
  View->CloseBtn->BindClick([this] { CloseAnimation([this] { Close(); }); });
  Init();
  OpenAnimation();
  View->Root->GetOrAdd<UIWrapper>()->OpenAnimation();
}

void MapListUI::Init() {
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
  for (size_t i = 0; i < row.StarImages.size(); ++i) row.StarImages[i]->SetShow(static_cast<int>(i) < map.Star);
  row.Lock->SetShow(!open);
  row.Lock_Grade->Set(std::to_string(map.Level));
  row.UIItem().SetButtonEnable(open);
  row.UIItem().BindClick([this, id = map.ID] { Choose(id); });
}

void MapListUI::Choose(int map) {
  ServerAPI::RoomCmdOpr(CmdRoom::ChangeRoomInfo, Json::Of({{"map", map}}), {*this, [this](const Reply& reply) {
                                                                              if (reply) Close();
                                                                            }});
}
