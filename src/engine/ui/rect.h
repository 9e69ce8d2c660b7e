// The rectangle of an interface node.
#pragma once

#include "engine/scene/component.h"

// The root canvas is 960 x 540 units, centred on 0, y up; wider screens add width. Every value is right at any time.
// The node's local position is its pivot relative to the parent's pivot.
class Rect final : public Component {
 public:
  // Lower left and upper right, as fractions of the parent's rectangle.
  Vec2 AnchorMin() const { return anchorMin; }
  Vec2 AnchorMax() const { return anchorMax; }
  Vec2 Pivot() const { return pivot; }
  // Distance from the anchors to the own corners: lower left, upper right.
  Vec2 OffsetMin() const { return offsetMin; }
  Vec2 OffsetMax() const { return offsetMax; }
  Vec2 AnchoredPosition() const { return offsetMin + (offsetMax - offsetMin) * pivot; }
  Vec2 SizeDelta() const { return offsetMax - offsetMin; }
  Vec2 Size() const;        // in units, before scaling
  Rectangle Local() const;  // around the own pivot

  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 pivot);
  void SetOffsetMin(Vec2 offset);
  void SetOffsetMax(Vec2 offset);
  void SetAnchoredPosition(Vec2 position);
  void SetSizeDelta(Vec2 size);
  void SetWidth(float width);  // keeps pivot point and anchors
  void SetHeight(float height);
  // Fills the parent: offsets 0, scale 1.
  void Fill();

  bool Holds(Vec2 localPoint) const { return Local().Holds(localPoint); }
  // Lower left, upper left, upper right, lower right in the world.
  void WorldCorners(Vec3 corners[4]) const;

  void OnFieldsSet() override { Changed(); }
  FIELDS(anchorMin, anchorMax, pivot, offsetMin, offsetMax)

 private:
  friend class SceneObject;
  void Changed();
  // Of the own pivot, relative to the parent's pivot.
  Vec2 PlaceInParent() const;
  void SetPlaceInParent(Vec2 place);
  Vec2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f}, offsetMin{-50}, offsetMax{50};
};

TYPE_ELSEWHERE(Rect)
