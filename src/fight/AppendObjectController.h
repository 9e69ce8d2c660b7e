// Nodes of a character to which others attach things.
#pragma once

#include "engine/scene/component.h"

class FootprintCollision : public Component {
 public:
  virtual void InitFootEff(int itemId) { footEffect = itemId; }  // which prints it leaves
  int footEffect = 0;
};

class AppendObjectController : public Component {
 public:
  Ref<SceneObject> GuanZiObj;   // holds the back piece
  Ref<SceneObject> CamFlowObj;  // what a following camera looks at
  Ref<FootprintCollision> LeftFootprintCollision, RightFootprintCollision;
  FIELDS(GuanZiObj, CamFlowObj, LeftFootprintCollision, RightFootprintCollision)
};
