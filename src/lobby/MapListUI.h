// The maps of a room's fight style, for its owner to choose from.
#pragma once

#include <vector>

#include "engine/base/json.h"
#include "ui/UILogic.h"

class Image;
class Text;
class UIWarpContent;
struct GameMap;

class MapListItemMono : public UIMonoBase {
 public:
  Ref<Text> mapName, Lock_Grade;
  Ref<Image> mapImage;
  Ref<UIWrapper> Lock;
  std::vector<Ref<UIWrapper>> StarImages;
  FIELDS_AFTER(UIMonoBase, mapName, Lock_Grade, mapImage, Lock, StarImages)
};

class MapListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn;
  Ref<SceneObject> Root;
  Ref<UIWarpContent> Content;
  FIELDS_AFTER(UIMonoBase, CloseBtn, Root, Content)
};

class MapListUI : public UISingletonMono<MapListUI, MapListUIMono> {
 public:
  static constexpr int OwnRoom = 1, PlayersMaps = 8;  // of `roomType`
  // With PlayersMaps what the server found among them (`ugcDt`), otherwise those of the room's fight style.
  static void Show(int ftype = 0, const Json& ugcDt = {}, int roomType = OwnRoom);
  static void ShowPicture(Image& picture, const GameMap& map);
  void OnStarted() override;

 private:
  void OnClickClose();
  void InitNormal();
  void InitUGC();
  void LoadListItem(const GameMap& map, MapListItemMono& item);
  void LoadugcListItem(const Json& map, MapListItemMono& item);
  void Choose(int map);
  std::vector<const GameMap*> mapList;
  std::vector<Json> ugcMapList;
  int roomType = OwnRoom;
};
