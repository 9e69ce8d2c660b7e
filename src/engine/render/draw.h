// What the interface draws with: triangles kept on the card while they stay the same, between which 3D objects of the
// interface are drawn in their turn.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/base/maths.h"

class Camera;
class Material;
class Texture;
class Visual;

struct DrawVertex {
  Vec3 position;
  Vec2 uv;
  uint32_t colour;  // r | g << 8 | b << 16 | a << 24
};
uint32_t PackColour(const Colour& colour);

class DrawBuffer {
 public:
  DrawBuffer() = default;
  DrawBuffer(const DrawBuffer&) = delete;
  ~DrawBuffer();
  void Write(std::span<const DrawVertex> vertices, std::span<const uint32_t> indices);
  // Indices from `first` on, in one call. Without a material the colours of vertex and texture are multiplied. `height`
  // times a point is its share of the picture's height, for materials that are filled up to a level. `clip` is in
  // pixels of the target, y up; null for none.
  void Draw(const Camera& camera, uint32_t first, uint32_t count, Texture& texture, const Material* material,
            Vec4 height, const Rectangle* clip);

 private:
  uint32_t vertexArray = 0, buffers[2]{};
};

// Draws one visual now, with depth among the visuals drawn since ClearDrawDepth, and `clip` as above.
void DrawVisual(const Camera& camera, Visual& visual, const Rectangle* clip);
void ClearDrawDepth();

// Called for every camera after its scene was drawn; the interface draws itself for the one that sees it. `still` is
// false when it may look different from when it was last drawn.
void SetInterfaceDrawer(void (*draw)(const Camera& camera), bool (*still)());
// Whether a visual belongs to the interface and is drawn in its order; the scene leaves those out.
void SetInterfaceTest(bool (*belongs)(const Visual& visual));
