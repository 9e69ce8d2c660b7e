// What an interface is made of. A value set by code runs the change event only when it differs.
#pragma once

#include "engine/base/event.h"
#include "engine/render/draw.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"

class Camera;
struct Stroke;

// Triangles of one graphic in its node's space.
struct GraphicMesh {
  struct Run {  // indices with one texture
    std::shared_ptr<Texture> texture;
    uint32_t first;
  };
  std::vector<DrawVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Run> runs;

  void Clear();
  void UseTexture(const std::shared_ptr<Texture>& texture);
  // `uv` runs from the upper left to the lower right corner.
  void Quad(const Rectangle& area, const Rectangle& uv, uint32_t top, uint32_t bottom);
  void Quad(const Rectangle& area, const Rectangle& uv, uint32_t colour) { Quad(area, uv, colour, colour); }
};

// Base of what is drawn on a node.
class Graphic : public Component {
 public:
  Colour colour;
  bool takesTouches = true;
  std::shared_ptr<Material> material;  // null: the interface's own
  void SetColour(Colour colour);
  void SetAlpha(float alpha) { SetColour(colour.Alpha(alpha)); }
  Material& OwnMaterial();
  // What a widget does to its picture while it is pressed or can't be used; 1 is plain.
  void SetShade(float shade);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFieldsSet() override;
  void Changed();  // its picture must be built again
  FIELDS(colour, takesTouches, material)

 protected:
  friend class Interface;
  virtual void Build(GraphicMesh& mesh, const Rectangle& area) = 0;
  virtual bool IsStale() const { return false; }  // for another reason than its own values and size
  const GraphicMesh& Picture();

  GraphicMesh picture;
  Vec2 pictureSize{-1};
  bool stale = true, ownMaterial = false;
  float shade = 1;
};

// Changes the picture of the graphic on its node each time it is built.
class GraphicModifier : public Component {
 public:
  virtual void Modify(GraphicMesh& mesh) = 0;
  void OnEnabled() override { Changed(); }
  void OnDisabled() override { Changed(); }

 protected:
  void Changed();
};

enum class FillMethod : uint8_t { Horizontal, Vertical, Radial90, Radial180, Radial360 };

class Image : public Graphic {
 public:
  std::shared_ptr<Sprite> sprite;                // null: a plain tile of the colour
  std::vector<std::shared_ptr<Sprite>> sprites;  // to choose from by number
  float fill = 1;                                // kept as set, drawn as 0..1
  FillMethod fillMethod = FillMethod::Horizontal;
  int fillOrigin = 0;
  bool fillClockwise = true, filled = false, sliced = false, keepAspect = false;

  void SetSprite(std::shared_ptr<Sprite> sprite);
  void SetSprite(int number);  // out of range: no change
  void SetFill(float fill);
  void SetFillMethod(FillMethod method);
  void SetFillClockwise(bool clockwise);
  void SetNativeSize();
  FIELDS_AFTER(Graphic, sprite, sprites, fill, fillMethod, fillOrigin, fillClockwise, filled, sliced, keepAspect)

 protected:
  void Build(GraphicMesh& mesh, const Rectangle& area) override;
};

// A texture, or a part of it that may move.
class RawImage : public Graphic {
 public:
  std::shared_ptr<Texture> texture;
  Rectangle area{{0, 0}, {1, 1}};
  void SetTexture(std::shared_ptr<Texture> texture);
  void SetArea(Rectangle area);
  FIELDS_AFTER(Graphic, texture, area)

 protected:
  void Build(GraphicMesh& mesh, const Rectangle& area) override;
};

enum class Align : uint8_t {
  UpperLeft,
  UpperCentre,
  UpperRight,
  MiddleLeft,
  Middle,
  MiddleRight,
  LowerLeft,
  LowerCentre,
  LowerRight
};

// Knows <color=#rrggbb> and <size=n>, nested and in any case.
class Text : public Graphic {
 public:
  std::string text;
  float size = 20;  // units
  Align align = Align::Middle;
  float lineSpacing = 1.2f;
  bool bold = false, wrap = true, shrink = false;  // shrink: down to three quarters, then "…"
  Colour outline{0, 0, 0, 0}, shadow{0, 0, 0, 0};  // alpha 0: none
  float outlineWidth = 1.5f;

  void Set(std::string_view text);
  Vec2 Measure() const;  // of the whole text in its present width
  // The middle of each such character, in the node's space; for what stands in the text's place for it.
  std::vector<Vec2> PlacesOf(char32_t character) const;
  // Before each character and after the last one: the edge between them, in the middle of its line.
  std::vector<Vec2> Gaps() const;
  static float Advance(char32_t character, float size);
  static float Width(std::string_view text, float size);
  FIELDS_AFTER(Graphic, text, size, align, lineSpacing, bold, wrap, shrink, outline, shadow, outlineWidth)

 protected:
  void Build(GraphicMesh& mesh, const Rectangle& area) override;
  bool IsStale() const override;

 private:
  float Enlargement() const;
  float drawnFor = 0;  // pixels per unit
};
// Text that players wrote, with its tags made inert.
std::string Plain(std::string_view text);

// The sort order of everything below it, above the order of the tree.
class Canvas : public Component {
 public:
  int order = 0;
  bool overrides = true;
  void SetOrder(int order);

  void OnEnabled() override;
  void OnDisabled() override;
  int Age() const { return age; }  // of two equal orders the later canvas is on top
  FIELDS(order, overrides)

 private:
  int age = 0;
};

// Opacity and touch switch of a whole subtree. Opacities multiply.
class Group : public Component {
 public:
  float alpha = 1;
  bool takesTouches = true;
  void SetAlpha(float alpha);
  void SetTakesTouches(bool takes);
  FIELDS(alpha, takesTouches)
};

// Clips what is below to its rectangle.
class Mask : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  FIELDS()
};

class Button : public PointerHandler {
 public:
  bool interactable = true;
  Event<> clicked;
  void SetInteractable(bool interactable);

  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override;
  void OnPointerClick(const PointerEvent&) override;
  void OnEnabled() override { Show(); }
  FIELDS(interactable)

 private:
  void Show();
  bool held = false;
};

// Of the toggles below its object, at most one is on.
class ToggleGroup : public Component {
 public:
  bool allowNone = false;
  FIELDS(allowNone)
};

class Toggle : public PointerHandler {
 public:
  bool on = false, interactable = true;
  Ref<SceneObject> mark;   // shown while on
  Ref<ToggleGroup> group;  // the nearest one above, unless it is set
  Event<bool> changed;
  void Set(bool on);
  void OnPointerClick(const PointerEvent&) override;
  void OnEnabled() override;
  FIELDS(on, interactable, mark, group)

 private:
  void Show();
};

class Slider : public DragHandler {
 public:
  float value = 0, min = 0, max = 1;
  bool whole = false, interactable = true;
  Ref<Rect> handle, bar;
  Event<float> changed;
  void Set(float value);
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEnabled() override { Show(); }
  FIELDS(value, min, max, whole, interactable, handle, bar)

 private:
  void Show();
};

enum class InputKind : uint8_t { Any, Number, Password };

// A line that one writes. As on any desktop: a caret, a selection by keys or mouse, copy and paste, input methods.
class InputField : public DragHandler {
 public:
  std::string text, hint;
  InputKind kind = InputKind::Any;
  int limit = 0;  // characters, 0: none
  bool editable = true;
  Ref<Text> label;
  Event<const std::string&> changed, ended;
  Event<> entered;  // with the enter key
  void Set(std::string_view text);
  void SetKind(InputKind kind);
  void Focus();    // with all of it selected
  void EndEdit();  // raises `ended`
  bool Focused() const;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent&) override;
  void OnDrag(const PointerEvent& event) override;
  void OnFrame() override;
  void OnEnabled() override { Show(); }
  void OnDisabled() override;
  FIELDS(text, hint, kind, limit, editable, label)

 private:
  void Show();
  void ShowMarks(size_t composed);
  void FocusNext();  // of the same window
  void Take(const Stroke& stroke);
  void Edit(const Stroke& stroke);
  void Write(std::string_view words);  // in place of what is selected
  size_t GapAt(Vec3 world) const;

  // Between characters. What lies between the two is selected.
  size_t caret = 0, anchor = 0;
  size_t first = 0;  // character in sight, of a line that is too long for the field
  Ref<class TextMarks> marks;
  double clickedAt = -1;
};

class DropDown : public PointerHandler {
 public:
  std::vector<std::string> options;
  int value = 0;
  Ref<Text> label;
  Event<int> changed;
  void Set(int value);
  void SetOptions(std::vector<std::string> options);
  void OnPointerClick(const PointerEvent&) override;
  void OnFrame() override;
  void OnEnabled() override { Show(); }
  void OnDisabled() override { Close(); }
  FIELDS(options, value, label)

 private:
  void Show();
  void Close();
  Ref<SceneObject> list;
};

class ScrollView : public DragHandler {
 public:
  Ref<Rect> content, viewport;
  bool horizontal = false, vertical = true;
  Event<Vec2> changed;  // x 0 left, y 1 top
  Vec2 Normalised() const;
  void SetNormalised(Vec2 position);
  void Stop() { velocity = Vec2(0); }
  void Scroll(Vec2 units);

  bool TakesPresses() const override { return false; }
  void OnDragBegan(const PointerEvent&) override;
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnded(const PointerEvent&) override { dragged = false; }
  bool OnWheel(float lines) override;
  void OnLateFrame() override;
  FIELDS(content, viewport, horizontal, vertical)

 private:
  // How far the content may still move: from its end to its start, and where it is.
  Rectangle Range() const;
  Vec2 lastPlace{0}, velocity{0};
  bool dragged = false;
};

// A list of any length that keeps only the rows in sight, each a copy of the template. In a view that scrolls only
// horizontally it goes sideways, and `columns` stand one below the other.
class RecycledList : public Component {
 public:
  Ref<SceneObject> row;  // the template, hidden itself
  Ref<ScrollView> scroll;
  Vec2 cell{100, 40};
  int columns = 1;
  std::function<void(int index, Ref<SceneObject> row)> fill;

  void SetCount(int count);  // fills what is in sight; the scroll position stays as far as it can
  void Refresh();            // fills the rows in sight again
  void ScrollTo(int index);
  int Count() const { return count; }
  void OnLateFrame() override;
  FIELDS(row, scroll, cell, columns)

 private:
  bool Sideways() const { return scroll->horizontal && !scroll->vertical; }
  void Place(bool all);
  std::vector<Ref<SceneObject>> rows;
  std::vector<int> shown;  // the index that each row shows
  int count = 0;
};

// Places its active children.
class Layout : public Component {
 public:
  enum Kind : uint8_t { Row, Column, Grid } kind = Row;
  Vec2 cell{100, 100}, spacing{0};
  Vec4 padding{0};  // left, bottom, right, top
  int columns = 0;  // of a grid; 0: as many as fit
  Align align = Align::UpperLeft;
  bool fits = false;  // the own size follows the children
  void Arrange();
  void OnLateFrame() override;
  FIELDS(kind, cell, spacing, padding, columns, align, fits)

 private:
  uint32_t arrangedAt = 0;
};

// A live 3D preview inside a window.
class Stage : public Component {
 public:
  Ref<SceneObject> model;
  float fieldOfView = 30, distance = 5, height = 1;
  void Show(Ref<SceneObject> model);  // takes it over

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  FIELDS(fieldOfView, distance, height)

 private:
  Ref<Camera> camera;
  int slot = 0;
};

TYPE_ELSEWHERE(Image)
TYPE_ELSEWHERE(RawImage)
TYPE_ELSEWHERE(Text)
TYPE_ELSEWHERE(Button)
TYPE_ELSEWHERE(Toggle)
TYPE_ELSEWHERE(Slider)
TYPE_ELSEWHERE(InputField)
