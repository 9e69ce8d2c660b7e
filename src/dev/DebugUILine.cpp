/*
 * Draws a red frame around the rectangle of each interface item that takes touches. Show puts the
 * drawing on a canvas of order 500, above the 400 of the debug panels, and takes no touches
 * itself, so it neither blocks nor frames anything of its own.
 */
#include "dev/DebugUILine.h"

#include "data/GameCache.h"
#include "engine/device/device.h"
#include "engine/render/atlas.h"
#include "engine/ui/interface.h"

static constexpr int F8 = 0x40000041;  // key code
static constexpr int OnTop = 500;

void DebugUILine::Show() {
  const Ref<SceneObject> node = SceneObject::Make("DebugUILine", GameCache::UIParent->Parent());
  node->Add<Rect>();
  node->Add<Canvas>()->SetOrder(OnTop);
  const Ref<DebugUILine> lines = node->Add<DebugUILine>();
  lines->takesTouches = false;
  lines->SetColour({1, 0, 0, 1});
}

void DebugUILine::OnFrame() {
  if (!Keys::WentDown(F8)) return;
  shown = !shown;
  // Needed for hiding above all: IsStale is false by then, and this asks for the one Build that
  // adds no lines.
  Changed();
}

void DebugUILine::Build(GraphicMesh& mesh, const Rectangle&) {
  if (!shown) return;
  constexpr float Thickness = 1.5f;
  const AtlasPlace white = Atlas::White();
  const uint32_t red = PackColour(colour);
  mesh.UseTexture(white.page);
  for (const InterfaceItem& item : Interface::Items()) {
    if (!item.graphic || !item.takesTouches || !item.graphic->takesTouches || !item.graphic->Object().GetRect())
      continue;
    Vec3 corners[4];
    item.graphic->Object().GetRect()->WorldCorners(corners);
    for (int i = 0; i < 4; ++i) {
      const Vec2 from(corners[i]), to(corners[(i + 1) % 4]), way = to - from;
      // Corners that coincide have no direction, and the next line would divide by zero.
      if (way == Vec2(0)) continue;
      // Points across the edge, half the thickness long: an edge of {10, 0} gives {0, 0.75}.
      const Vec2 side = Vec2(-way.y, way.x) * (Thickness / 2 / glm::length(way));
      const auto first = static_cast<uint32_t>(mesh.vertices.size());
      for (const Vec2& corner : {from + side, to + side, to - side, from - side})
        mesh.vertices.push_back({Vec3(corner, 0), white.area.Centre(), red});
      for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(first + index);
    }
  }
}
