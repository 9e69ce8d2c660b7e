// Gives a group of pictures, meshes and particles one colour: relive points and the like take that of their team.
#pragma once

#include <vector>

#include "engine/scene/component.h"

class Material;
class MeshVisual;
class Particles;
class RawImage;

class ChangeColor : public Component {
 public:
  int Group = 1;  // odd ones belong to the left team, even ones to the right one
  std::vector<Ref<RawImage>> rawImages;
  std::vector<Ref<MeshVisual>> meshRenderers;
  std::vector<Ref<Particles>> particleSystemRenderers;

  const Colour& color() const { return _color; }
  void SetColor(const Colour& colour);
  void Change();                               // gives it to all of them
  static std::vector<Ref<ChangeColor>> All();  // that are shown
  void OnEnabled() override;
  void OnDisabled() override;
  FIELDS(_color, Group, rawImages, meshRenderers, particleSystemRenderers)

 private:
  void EditColor(Material& material) const;
  Colour _color{0, 0, 0, 0};
};
