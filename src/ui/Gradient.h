// Colours a text or a picture from one end to the other.
#pragma once

#include "engine/ui/widgets.h"

class Gradient : public GraphicModifier {
 public:
  enum Type : int32_t { Vertical = 0, Horizontal = 1 };
  Type GradientType = Vertical;
  float Offset = 0;                         // moves the blend toward the far end
  Colour StartColor, EndColor{0, 0, 0, 1};  // bottom or left, top or right

  // Seen once the graphic is built anew.
  void setStartColor(Colour color) { StartColor = color; }
  void setEndColor(Colour color) { EndColor = color; }
  void Modify(GraphicMesh& mesh) override;
  FIELDS(GradientType, Offset, StartColor, EndColor)
};
