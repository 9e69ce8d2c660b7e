// The two front feet of an ink-fish, which feel for the ground ahead: they climb onto a wall and hang over an edge.
#pragma once

#include "engine/scene/component.h"

class Chain;
class PlayerControllerManager;

class CuttleFishIKController : public Component {
 public:
  bool IsIKOpen = true;  // not while it flies
  Ref<SceneObject> leftFootObj, rightFootObj;
  FIELDS(leftFootObj, rightFootObj)
  void SetIKEnable(bool ikEnable);  // whether the feet may leave their places at all
  void OnStarted() override;
  void OnFrame() override;

 private:
  enum StayType : uint8_t { 最上, 中上, 地面, 中下, 最下 };
  StayType GetHitPos(float side) const;
  void UpdatePosOfTarget();
  Ref<Chain> feet[2];  // left, right
  Vec3 lastPos{0};
  Quat lastQua{0, 0, 0, 0};
};
