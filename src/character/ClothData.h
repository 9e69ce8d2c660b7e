// What a piece of clothing brings for the body that wears it.
#pragma once

#include "engine/scene/component.h"

class Material;
class SkinnedVisual;
struct Mesh;

class ClothData : public Component {
 public:
  std::shared_ptr<Mesh> mesh;
  std::vector<std::shared_ptr<Material>> materials;
  std::vector<std::string> bonesInfo;  // names, in the mesh's order
  std::string rootBone;
  bool IsNeedHideSkin = false;
  FIELDS(mesh, materials, bonesInfo, rootBone, IsNeedHideSkin)

  // The bones are looked for below `figure`.
  void PutOn(SkinnedVisual& body, const SceneObject& figure) const;
};
