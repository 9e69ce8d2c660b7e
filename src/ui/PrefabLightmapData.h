// Light that was baked with a model, for scenes that don't have it.
#pragma once

#include "engine/scene/component.h"

class Visual;

class PrefabLightmapData : public Component {
 public:
  std::string LightTexName;
  std::vector<Vec4> rendererList;  // scale and offset for each visual of the model, in hierarchy order
  void LoadLightmap();
  void OnCreated() override { LoadLightmap(); }
  FIELDS(LightTexName, rendererList)
};

// Knows all visuals of a fighter, a projectile or an effect.
class LodController : public Component {
 public:
  std::vector<Ref<Visual>> renderers;
  void AddRenderder(Ref<SceneObject> obj);
  void AddRenderder(const std::vector<Ref<Visual>>& add);
  void OnStarted() override { AddRenderder(Object()); }
};
