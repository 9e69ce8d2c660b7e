// Ink that a map starts with: strips of the table "mappaint", and single points that its scene holds.
#pragma once

#include "engine/scene/component.h"

class AutoPaint : public Component {
 public:
  void OnStarted() override;

 private:
  Routine PaintStrips();
};

class DefaultPaintController : public Component {
 public:
  static inline Ref<DefaultPaintController> Instance;
  // The lists run in parallel, a point each.
  std::vector<Vec2> uv2SavedList;   // its place in the paint texture, 0..1
  std::vector<int> typeColorArray;  // 0 left, 1 right, 2 centre
  std::vector<int> rotCountArray;   // its radius in pixels
  FIELDS(uv2SavedList, typeColorArray, rotCountArray)

  void OnInit();
  void OnCreated() override { Instance = this; }
  void OnStarted() override;

 private:
  Routine Begin();
};
