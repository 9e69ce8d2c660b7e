// One surface for ink out of the parts that a map is built of.
#pragma once

#include <memory>

class SceneObject;
struct Mesh;

class Unfold {
 public:
  // Everything below `map` that is solid, shown and on the layer of floors, as one mesh with a place in the paint
  // texture for each face. What lies in one plane side by side stays together there, so ink flows across its joints.
  // The parts are switched off. Null when there are none.
  static std::shared_ptr<Mesh> TakeParts(SceneObject& map, int pixels);
  // Lays the faces of a mesh out in a square of so many pixels.
  static std::shared_ptr<Mesh> Faces(const Mesh& mesh, int pixels);
};
