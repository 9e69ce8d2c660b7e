// The editor of maps: what can be built lies at the bottom, what is chosen on the right, and the map behind it all.
#pragma once

#include "engine/physics/physics.h"
#include "engine/ui/pointer.h"
#include "modes/usermaps/editor/EditedMap.h"
#include "ui/UILogic.h"

class AttributeRow;
class Camera;
class Text;
class UIWarpContent;

// The side of the screen that the map shines through: taps and drags on the map.
class EditorTouch : public DragHandler {
 public:
  Event<Vec2> tapped, began;  // pixels
  Event<Vec2, Vec2> moved;    // where, and how far
  Event<> ended;
  FIELDS()
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent&) override { ended(); }
  void OnDrag(const PointerEvent& event) override;

 private:
  bool dragged = false;
};

class UGCOprMapMono : public UIMonoBase {
 public:
  Ref<EditorTouch> Touch;
  Ref<UIWrapper> Floor, Objs, Organ, Monster, Drop, Camera, Set, Rorate, Del, Back;
  Ref<Text> CameraText, ItemName;
  Ref<UIWarpContent> Content;
  Ref<SceneObject> ItemPro, Hint;  // the second in the first one's absence
  std::vector<Ref<AttributeRow>> Pros;
  FIELDS_AFTER(UIMonoBase, Touch, Floor, Objs, Organ, Monster, Drop, Camera, Set, Rorate, Del, Back, CameraText,
               ItemName, Hint, Content, ItemPro, Pros)
};

class UGCOprMapUI : public UISingletonMono<UGCOprMapUI, UGCOprMapMono> {
 public:
  UGCOprMapUI() { UIType = UITypes::界面; }
  static void Show(std::function<void()> ready);
  EditedMap edited;
  std::string before;  // the name that the map has on disk; empty for a new one
  bool Save();
  void OnStarted() override;

 private:
  enum class UGCCameraStatue : uint8_t { 相机静止, 相机移动, 相机旋转 };  // still, moving, turning
  void Fill(int type);
  void Tap(Vec2 pixel);
  void Move(Vec2 pixel, Vec2 by);
  void Select(int id);
  void ShowProInfo();
  void TurnView(UGCCameraStatue next);
  void LookFrom();
  Hit Below(Vec2 pixel) const;

  std::vector<int> palette;
  int brush = 0, selected = 0, held = 0;  // an item to place; things
  UGCCameraStatue view = UGCCameraStatue::相机静止;
  Vec3 middle{0};
  Vec2 angles{0, 50};  // round the middle, and up
  float distance = 45;
};

// In the scene of the editor: opens it, once the scene is there.
class MapEditor : public Component {
 public:
  void OnStarted() override;
  FIELDS()
};
