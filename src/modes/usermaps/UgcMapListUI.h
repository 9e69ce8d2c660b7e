// Maps that players shared: for the owner of a room to choose from, and levels that one tries alone.
#pragma once

#include "engine/base/json.h"
#include "ui/UILogic.h"

class RawImage;
class Text;
class UIWarpContent;

class UgcMapListItemMono : public UIMonoBase {
 public:
  Ref<Text> mapName;
  Ref<RawImage> mapImage;
  FIELDS_AFTER(UIMonoBase, mapName, mapImage)
  void Show(const Json& map);

 private:
  std::string shown;
};

class UgcMapListMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn;
  Ref<UIWarpContent> Content;
  Ref<SceneObject> Empty;
  FIELDS_AFTER(UIMonoBase, CloseBtn, Content, Empty)
};

class UgcMapListUI : public UISingletonMono<UgcMapListUI, UgcMapListMono> {
 public:
  static void Show() { Open("ugcmaplist", {}, {.once = true}); }
  static void ShowLevels();
  void OnStarted() override;

 private:
  void Choose(const std::string& name);
  void Try(const std::string& name);
  std::vector<Json> maps;  // of the room's fight style, or levels for one
  bool isAlone = false;
};
