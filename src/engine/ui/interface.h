// Everything on the interface in its drawing order, and the space it lives in.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class Camera;
class Graphic;
class SceneObject;
class Visual;

struct InterfaceItem {
  Graphic* graphic;  // one of the two
  Visual* visual;
  float alpha;  // of all groups above it
  bool takesTouches;
  int clip;  // index into Clips, -1: none
};

class Interface {
 public:
  // The order is made again only after something on the interface changed.
  static void Changed() { ++changes; }
  static uint32_t Changes() { return changes; }
  static const std::vector<InterfaceItem>& Items();
  static const std::vector<Rectangle>& Clips();  // in units of the interface

  // 960 x 540 units and more, centred on 0.
  static Vec2 Size();
  static float PixelsPerUnit();
  static Vec2 ToUnits(Vec2 pixel);
  static Vec2 ToPixels(Vec2 units);

  // "Canvas" with "UIParent" below it, and "UICamera": what every interface needs.
  static Ref<SceneObject> MakeRoot();

  static void Draw(const Camera& camera);
  static int BatchCount();  // draw calls of the last picture

 private:
  static void BuildDrawing();
  static inline uint32_t changes = 1;
};
