/*
 * Works out the rectangle of an interface node from its anchors, which are fractions of the
 * parent's area, and its offsets in units. Results are not stored: each question is answered from
 * the fields, climbing to the parent where needed. The public setters change the fields and then
 * call Changed, which tells both the node and the interface.
 */
#include "engine/ui/rect.h"

#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<Rect> registered;

// Of a parent around its own pivot. Without a rectangle it is a point; above the root canvas it is the screen.
static Rectangle ParentArea(const SceneObject& object) {
  const Ref<SceneObject> parent = object.Parent();
  if (parent) return parent->GetRect() ? parent->GetRect()->Local() : Rectangle();
  const Vec2 half = Interface::Size() * 0.5f;
  return {-half, half};
}

Vec2 Rect::Size() const {
  const Vec2 part = anchorMax - anchorMin;
  // With both anchors in one point the parent's size plays no part, which ends the climb here.
  if (part == Vec2(0)) return offsetMax - offsetMin;
  // In a parent 960 wide, anchors 0 and 1 with offsets 10 and -10 give 960 - 10 - 10 = 940.
  return ParentArea(Object()).Size() * part + offsetMax - offsetMin;
}

Rectangle Rect::Local() const {
  const Vec2 size = Size();
  return {-pivot * size, (Vec2(1) - pivot) * size};
}

Vec2 Rect::PlaceInParent() const {
  const Rectangle area = ParentArea(Object());
  const Vec2 size = area.Size();
  // `area` is already relative to the parent's pivot, and so is the result.
  const Vec2 min = area.min + anchorMin * size + offsetMin, max = area.min + anchorMax * size + offsetMax;
  return min + pivot * (max - min);
}

// Moves both offsets alike, so the size stays. Unlike the public setters it doesn't call Changed.
void Rect::SetPlaceInParent(Vec2 place) {
  const Vec2 moved = place - PlaceInParent();
  offsetMin += moved;
  offsetMax += moved;
}

void Rect::Changed() {
  Object().PlaceChanged();
  // The place may be stale already because nobody looked; the size counts all the same.
  Interface::Changed();
}

void Rect::SetAnchors(Vec2 min, Vec2 max) {
  anchorMin = min;
  anchorMax = max;
  Changed();
}

void Rect::SetPivot(Vec2 newPivot) {
  pivot = newPivot;
  Changed();
}

void Rect::SetOffsetMin(Vec2 offset) {
  if (offsetMin == offset) return;
  offsetMin = offset;
  Changed();
}

void Rect::SetOffsetMax(Vec2 offset) {
  if (offsetMax == offset) return;
  offsetMax = offset;
  Changed();
}

void Rect::SetAnchoredPosition(Vec2 position) {
  const Vec2 moved = position - AnchoredPosition();
  if (moved == Vec2(0)) return;
  offsetMin += moved;
  offsetMax += moved;
  Changed();
}

void Rect::SetSizeDelta(Vec2 size) {
  // Read before the offsets change, to hold the pivot point still. Pivot 0.25 and offsets 0 to 100
  // give 25; size 200 then gives offsets -25 to 175, with the pivot point still at 25.
  const Vec2 place = AnchoredPosition();
  if (SizeDelta() == size) return;
  offsetMin = place - pivot * size;
  offsetMax = offsetMin + size;
  Changed();
}

void Rect::SetWidth(float width) {
  const Vec2 size = SizeDelta();
  // The bracket is the share that comes from the anchors: 900 wide in a stretched parent of 960
  // needs a delta of -60.
  SetSizeDelta({width - (Size().x - size.x), size.y});
}

void Rect::SetHeight(float height) {
  const Vec2 size = SizeDelta();
  SetSizeDelta({size.x, height - (Size().y - size.y)});
}

// Spans the area between the anchors, so it covers the whole parent only with anchors at 0 and 1.
void Rect::Fill() {
  offsetMin = offsetMax = Vec2(0);
  Object().SetLocalScale(1);
  Changed();
}

void Rect::WorldCorners(Vec3 corners[4]) const {
  const Rectangle area = Local();
  const Vec2 places[] = {area.min, {area.min.x, area.max.y}, area.max, {area.max.x, area.min.y}};
  for (int i = 0; i < 4; ++i) corners[i] = Object().ToWorld(Vec3(places[i], 0));
}

TYPE_HERE(Rect)
