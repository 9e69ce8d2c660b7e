/*
 * Finds the extent of the whole mesh along one axis, then gives each vertex a colour by its place
 * in it, replacing the colour it had.
 */
#include "ui/Gradient.h"

static const RegisterComponent<Gradient> registered;

void Gradient::Modify(GraphicMesh& mesh) {
  if (mesh.vertices.empty()) return;
  const int axis = GradientType == Vertical ? 1 : 0;
  float low = mesh.vertices[0].position[axis], high = low;
  for (const DrawVertex& vertex : mesh.vertices) {
    low = std::min(low, vertex.position[axis]);
    high = std::max(high, vertex.position[axis]);
  }
  for (DrawVertex& vertex : mesh.vertices) {
    // A mesh without extent takes part 0, which avoids a division by zero.
    const float part = high > low ? (vertex.position[axis] - low) / (high - low) : 0;
    // Halfway along with Offset 0.2, the blend is taken at 0.5 - 0.2 = 0.3, nearer to StartColor.
    vertex.colour = PackColour(Lerp(StartColor, EndColor, part - Offset));
  }
}
