// The capsule machine that gives chips, as it stands in its window.
#pragma once

#include "engine/scene/component.h"

class Animator;
class MeshVisual;

class RuneNDJNpcController : public Component {
 public:
  Ref<Animator> NDJAnimator;
  Ref<SceneObject> clildEff;    // sparks while it works
  Ref<MeshVisual> clildBallMR;  // the capsule that it gives

  void OpenNDJ();
  void OnCreated() override;
  FIELDS(NDJAnimator, clildEff, clildBallMR)
};
