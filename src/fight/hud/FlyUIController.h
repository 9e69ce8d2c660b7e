// The own player's super jumps: their button, how many there are, and the map on which one is aimed.
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/tween.h"

class UIWrapper;

class FlyUIController : public Component {
 public:
  static inline Ref<FlyUIController> Instance;
  int flyCount = 0;                 // jumps in stock
  int FlyCD = 60, MaxFlyCD = 60;    // seconds until the next one
  bool isGuiderClickStart = false;  // a lesson: taps on the map do nothing
  FIELDS(flyCount, FlyCD, MaxFlyCD, isGuiderClickStart)

  bool IsOpenMiniMap() const;
  void OpenOrCloseMinimap();
  void OpenMiniMap();
  void CloseMiniMap();
  Ref<SceneObject> Button() const;
  void DieForCloseMinimap(int killer = 0);
  void FlyClick(Vec2 viewport);  // on the open map, 0..1

  void OnStarted() override;
  void OnFrame() override;

 private:
  Routine FlyCDDown();
  Routine WaitForFightCon();
  void FlyBtnClock();
  void Jump(Vec3 target);
  void Grow(float to, float seconds, EaseKind ease);
  void Pulse();  // the button draws attention

  Ref<UIWrapper> MiniMap, FlyBtn, MiniImg, MapImg;
  Vec3 MinMapPos{0};
  Ref<SceneObject> ImageCamera;  // above the map
  float _originSize = 0;
  Tween FlyBtnTween;    // of the button's picture, while there is a jump
  float sjumpTime = 0;  // seconds until the next pulse
  Tween growing;
  float grown = 0;  // 1: open
  bool _isOpenMiniMap = false;
};
