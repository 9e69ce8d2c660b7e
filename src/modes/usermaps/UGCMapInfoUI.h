// The player's own maps: to build, change, try, share and delete them.
#pragma once

#include "modes/usermaps/UGCData.h"
#include "ui/UILogic.h"

class RawImage;
class Text;
class UIWarpContent;

class UGCMapInfoMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Back, Upl, Del, Test, Change, Add, Others;
  Ref<UIWarpContent> Content;
  Ref<RawImage> Picture;
  Ref<Text> Facts;
  Ref<SceneObject> Empty;
  FIELDS_AFTER(UIMonoBase, Back, Upl, Del, Test, Change, Add, Others, Content, Picture, Facts, Empty)
};

class UGCMapInfoUI : public UISingletonMono<UGCMapInfoUI, UGCMapInfoMono> {
 public:
  UGCMapInfoUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void Refresh();
  void Select(const std::string& name);
  std::optional<UserMap> Chosen() const;    // says so when there is none
  std::optional<UserMap> Passable() const;  // says so when nobody could pass it
  void Upload();
  void Delete();

  std::vector<std::string> mapList;
  std::string mapName;  // the chosen one
};

// A fight on an own map with robots, at once.
class MapTest {
 public:
  static void Begin(const UserMap& map);
};
