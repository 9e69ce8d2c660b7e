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
  // Of pieces out of simple shapes: the colours of what they call Main, Trim and Extra, and the tags of the plain
  // figure's shapes that they cover.
  Colour main, trim, extra;
  std::string covers;
  FIELDS(mesh, materials, bonesInfo, rootBone, IsNeedHideSkin, main, trim, extra, covers)

  // The bones are looked for below `figure`.
  void PutOn(SkinnedVisual& body, const SceneObject& figure) const;
};
