// The large map of a battle royale. Before the fight the captains choose on it where their teams land; in the fight it
// shows the own team, the safe zone, and a mark to meet at.
#pragma once

#include "ui/UILogic.h"

class MapView;
class DTSPlayInfoItem;
class Slider;
class Text;

class DTSMapUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> BackBtn, SignBtn, CancleSignBtn;
  Ref<MapView> MapImage;
  Ref<SceneObject> BoxItem, FlySignItem, JumpTimeUI, WaitWarn, SignWarn, LineImg, TargetAreaRect, CurrentAreaRect;
  Ref<Text> CountDownText;
  std::vector<Ref<SceneObject>> SignList, FightPointList;  // of the own team: marks and places
  std::vector<Ref<SceneObject>> Airdrops;
  std::vector<Ref<DTSPlayInfoItem>> TeamGroup;
  Ref<Slider> slider;
  FIELDS_AFTER(UIMonoBase, BackBtn, SignBtn, CancleSignBtn, MapImage, BoxItem, FlySignItem, JumpTimeUI, WaitWarn,
               SignWarn, LineImg, TargetAreaRect, CurrentAreaRect, CountDownText, SignList, FightPointList, Airdrops,
               TeamGroup, slider)
};

class DTSMapUI : public UISingletonMono<DTSMapUI, DTSMapUIMono> {
 public:
  static void Show();
  static Routine ChooseLanding();  // the map, for as long as everybody may choose

  // What other maps show, too.
  static void MarkZone(MapView& map, Ref<SceneObject> current, Ref<SceneObject> target);
  static void MarkMates(MapView& map, const std::vector<Ref<SceneObject>>& nodes);
  static void MarkAirdrops(MapView& map, const std::vector<Ref<SceneObject>>& nodes);
  static void MarkSign(MapView& map, Ref<SceneObject> sign, Ref<SceneObject> line);  // the own one

  void OnStarted() override;

 private:
  static void Open(bool isLanding);
  void Leave();
  void ShowLanding();
  void ShowFight();
  void ShowBoxes(const std::vector<Vec3>& places);
  void Tap(Vec2 place);
  void Sign(Vec3 point);
  void CancelSign();
  void Zoom(float share);

  bool isSignFly = false;  // before the fight
  std::optional<Vec3> chosen;
};
