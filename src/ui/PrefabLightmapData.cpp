/*
 * Hands a model's baked lightmap to its visuals as soon as the model is created. Apart from that,
 * it gathers the visuals of an object into a list that holds each of them once.
 */
#include "ui/PrefabLightmapData.h"

#include "core/Debuger.h"
#include "engine/assets/bundle.h"
#include "engine/render/renderers.h"

static const RegisterComponent<PrefabLightmapData> lightmapData;
static const RegisterComponent<LodController> lodController;

void PrefabLightmapData::LoadLightmap() {
  if (rendererList.empty()) return Debuger::Log("{} 的 光照信息为空", Name());
  // The texture is shared by all models that name it.
  const std::shared_ptr<Texture> light = BuiltIn::Load<Texture>("LightMap/" + LightTexName);
  const std::vector<Ref<Visual>> visuals = Object().AllBelow<Visual>();
  // Paired by position, so rendererList must keep the hierarchy order. The shorter list ends the
  // loop; visuals beyond it keep what they had.
  for (size_t i = 0; i < std::min(visuals.size(), rendererList.size()); ++i) {
    visuals[i]->lightmap = light;
    visuals[i]->lightmapPlace = rendererList[i];
  }
}

void LodController::AddRenderder(Ref<SceneObject> obj) { AddRenderder(obj->AllBelow<Visual>()); }

void LodController::AddRenderder(const std::vector<Ref<Visual>>& add) {
  for (const Ref<Visual>& visual : add)
    if (std::find(renderers.begin(), renderers.end(), visual) == renderers.end()) renderers.push_back(visual);
}
