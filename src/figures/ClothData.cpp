/*
 * Hands a garment's mesh, materials and bones to a skinned body, finding the bones by name in the
 * figure.
 */
#include "figures/ClothData.h"

#include "engine/render/renderers.h"

static const RegisterComponent<ClothData> registered;

static Ref<SceneObject> BoneNamed(const SceneObject& figure, std::string_view name) {
  Ref<SceneObject> bone;
  figure.Walk([&](SceneObject& node) {
    if (!bone && node.Name() == name) bone = node;
    return !bone;
  });
  return bone;
}

void ClothData::PutOn(SkinnedVisual& body, const SceneObject& figure) const {
  body.updateOffScreen = true;
  body.mesh = mesh;
  body.rootBone = BoneNamed(figure, rootBone);
  body.bones.clear();
  // The mesh refers to bones by index, so a name that isn't found keeps its place as an empty Ref.
  for (const std::string& name : bonesInfo) body.bones.push_back(BoneNamed(figure, name));
  for (size_t i = 0; i < materials.size(); ++i) body.SetMaterial(materials[i], i);
}
