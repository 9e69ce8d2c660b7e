// For developers: a button that dresses a figure in other clothes.
#pragma once

#include "dev/DebugPanel.h"

class SkinnedVisual;

class TestChangeCloth : public DebugPanel {
 public:
  Ref<SceneObject> clothObj;  // with a ClothData
  Ref<SkinnedVisual> ClothSkinMeshRender;
  void OnStarted() override;
  FIELDS(clothObj, ClothSkinMeshRender)
};
