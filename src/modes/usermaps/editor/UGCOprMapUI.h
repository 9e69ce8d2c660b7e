// The editor of maps: what can be built lies at the bottom, what is chosen on the right, and the map behind it all.
#pragma once

#include "engine/physics/physics.h"
#include "engine/ui/pointer.h"
#include "modes/usermaps/editor/EditedMap.h"
#include "modes/usermaps/editor/ItemPictures.h"
#include "modes/usermaps/editor/ThingFrame.h"
#include "ui/UILogic.h"

class AttributeRow;
class CommonMenuMono;
class Tabs;
class Text;
class UIWarpContent;

// The part of the screen that the map shines through: taps and drags on the map. The wheel and two fingers bring it
// closer.
class EditorTouch : public DragHandler {
 public:
  Event<Vec2> tapped, began;  // pixels
  Event<Vec2, Vec2> moved;    // where, and how far
  Event<> ended;
  Event<Vec2, float> zoomed;  // towards where, and so many times as large
  FIELDS()
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  bool OnWheel(float lines) override;

 private:
  float Apart() const;  // the first two fingers
  std::map<int, Vec2> fingers;
  bool dragged = false;
};

class UGCOprMapMono : public UIMonoBase {
 public:
  Ref<EditorTouch> Touch;
  Ref<Tabs> Types;  // floors, objects, mechanisms, monsters
  Ref<CommonMenuMono> Drop;
  Ref<UIWrapper> Camera, Undo, Set, Rorate, Del, Back;
  Ref<Text> CameraText, HintText, ItemName;
  Ref<UIWarpContent> Content;
  Ref<SceneObject> ItemPro, Hint;  // the second in the first one's absence
  std::vector<Ref<AttributeRow>> Pros;
  FIELDS_AFTER(UIMonoBase, Touch, Types, Drop, Camera, Undo, Set, Rorate, Del, Back, CameraText, HintText, ItemName,
               Hint, Content, ItemPro, Pros)
};

class UGCOprMapUI : public UISingletonMono<UGCOprMapUI, UGCOprMapMono> {
 public:
  UGCOprMapUI() { UIType = UITypes::界面; }
  static void Show(std::function<void()> ready);
  EditedMap edited;
  std::string before;  // the name that the map has on disk; empty for a new one
  bool Save();
  void Leave();  // asks when something would be lost
  void OnStarted() override;
  void OnFrame() override;
  enum class UGCCameraStatue : int { 相机静止 = 1, 相机移动, 相机旋转 };  // a finger moves things, the map, or turns it
  UGCCameraStatue UgcCameraStatue = UGCCameraStatue::相机静止;
  FIELDS(UgcCameraStatue)

 private:
  void BindMap();
  void BindButtons();
  void OfferUnsaved();
  void KeepUnsaved();
  void Fill(int type);
  void FillRow(SceneObject& node, int item);
  void ChooseBrush(int item);
  void Tap(Vec2 pixel);
  Ref<SceneObject> CatchItemBegin(Vec2 fingerPoint);  // the thing that it moves from now on
  void Move(Vec2 pixel, Vec2 by);
  void Zoom(Vec2 pixel, float times);
  void Undo();
  void Remove();
  void Select(int id);
  void ShowProInfo();
  void TurnView(UGCCameraStatue next);
  void PanTo(Vec3 point);
  void LookFrom();
  Hit Below(Vec2 pixel) const;

  ItemPictures pictures;
  ThingFrame frame;
  std::vector<int> palette;
  int brush = 0, selected = 0, held = 0;  // an item to place; things
  Vec3 middle{0};
  Vec2 angles{0, 50};  // round the middle, and up
  float distance = 36;
  double keepAt = 0;  // what isn't saved yet
};

// In the scene of the editor: opens it, once the scene is there.
class MapEditor : public Component {
 public:
  void OnStarted() override;
  FIELDS()
};
