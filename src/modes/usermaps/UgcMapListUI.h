// Levels that players shared, to try alone.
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
  // The name this row was last filled with. It spares a second fetch for the same map and tells
  // when a picture arrives too late.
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
  static void Show();
  void OnStarted() override;

 private:
  void Try(const std::string& name);
  // Entries of the last reply. Row i shows entry i, so the row count must be set anew whenever
  // this changes.
  std::vector<Json> maps;
};
