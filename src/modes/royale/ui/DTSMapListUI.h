// On the pad of a station: the parts of the islands, and a jump to a place in one of them.
#pragma once

#include "modes/royale/DTSTransferController.h"
#include "ui/UILogic.h"

class MapView;
class DTSPlayInfoItem;
class Text;

class DTSMapItem : public UIMonoBase {
 public:
  Ref<Text> Num, Name;
  Ref<SceneObject> Chosen, Dangerous;  // the second: the poison will have it
  FIELDS_AFTER(UIMonoBase, Num, Name, Chosen, Dangerous)
};

class DTSMapListUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn, FlyBtn;
  Ref<MapView> MapImage;
  Ref<SceneObject> Sign, CurrentArea, TargetArea;
  std::vector<Ref<SceneObject>> FightSigns;
  std::vector<Ref<DTSMapItem>> MapGroup;
  std::vector<Ref<DTSPlayInfoItem>> TeamGroup;
  FIELDS_AFTER(UIMonoBase, CloseBtn, FlyBtn, MapImage, Sign, CurrentArea, TargetArea, FightSigns, MapGroup, TeamGroup)
};

class DTSMapListUI : public UISingletonMono<DTSMapListUI, DTSMapListUIMono> {
 public:
  static void Show(Ref<DTSTransferController> from);
  void OnStarted() override;

 private:
  void Select(size_t place);
  void Refresh();
  void Fly();
  void CloseUI();
  Ref<DTSTransferController> from;
  std::vector<Ref<DTSTransferController>> places;  // all but that one
  size_t selectItem = 0;
  std::optional<Vec3> sign;
};
