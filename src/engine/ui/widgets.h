// What an interface is made of. A value set by code runs the change event only when it differs.
#pragma once

#include "engine/base/event.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"
#include "engine/ui/rect.h"

// Base of what is drawn on a node.
class Graphic : public Component {
 public:
  Colour colour;
  bool takesTouches = true;
  std::shared_ptr<Material> material;  // null: the interface's own
  void SetColour(Colour colour);
  void SetAlpha(float alpha) { SetColour(colour.Alpha(alpha)); }
  Material& OwnMaterial();
  void OnFieldsSet() override;
  FIELDS(colour, takesTouches, material)

 protected:
  friend class InterfaceRenderer;
  void Changed();  // its picture must be built again
  bool ownMaterial = false;
};

enum class FillMethod : uint8_t { Horizontal, Vertical, Radial90, Radial180, Radial360 };

class Image : public Graphic {
 public:
  std::shared_ptr<Sprite> sprite;  // null: a plain tile of the colour
  std::vector<std::shared_ptr<Sprite>> sprites;  // to choose from by number
  float fill = 1;                                // kept as set, drawn as 0..1
  FillMethod fillMethod = FillMethod::Horizontal;
  int fillOrigin = 0;
  bool fillClockwise = true, filled = false, sliced = false, keepAspect = false;

  void SetSprite(std::shared_ptr<Sprite> sprite);
  void SetSprite(int number);  // out of range: no change
  void SetFill(float fill);
  void SetNativeSize();
  FIELDS_AFTER(Graphic, sprite, sprites, fill, fillMethod, fillOrigin, fillClockwise, filled, sliced, keepAspect)
};

// A texture, or a part of it that may move.
class RawImage : public Graphic {
 public:
  std::shared_ptr<Texture> texture;
  Rectangle area{{0, 0}, {1, 1}};
  void SetTexture(std::shared_ptr<Texture> texture);
  void SetArea(Rectangle area);
  FIELDS_AFTER(Graphic, texture, area)
};

enum class Align : uint8_t { UpperLeft, UpperCentre, UpperRight, MiddleLeft, Middle, MiddleRight, LowerLeft,
                             LowerCentre, LowerRight };

// Knows <color=#rrggbb> and <size=n>, nested and in any case.
class Text : public Graphic {
 public:
  std::string text;
  float size = 20;  // units
  Align align = Align::Middle;
  float lineSpacing = 1.2f;
  bool wrap = true, shrink = false;  // shrink: smaller letters rather than cut ones
  Colour outline{0, 0, 0, 0}, shadow{0, 0, 0, 0};  // alpha 0: none
  Colour gradientTop{1, 1, 1, 0}, gradientBottom{1, 1, 1, 0};
  float outlineWidth = 1.5f;

  void Set(std::string_view text);
  Vec2 Measure() const;  // of the whole text in its present width
  static float Advance(char32_t character, float size);
  static float Width(std::string_view text, float size);
  FIELDS_AFTER(Graphic, text, size, align, lineSpacing, wrap, shrink, outline, shadow, gradientTop, gradientBottom,
               outlineWidth)
};
// Text that players wrote, with its tags made inert.
std::string Plain(std::string_view text);

// The sort order of everything below it, above the order of the tree.
class Canvas : public Component {
 public:
  int order = 0;
  bool overrides = true;
  void SetOrder(int order);
  FIELDS(order, overrides)
};

// Opacity and touch switch of a whole subtree. Opacities multiply.
class Group : public Component {
 public:
  float alpha = 1;
  bool takesTouches = true;
  void SetAlpha(float alpha);
  FIELDS(alpha, takesTouches)
};

// Clips what is below to its rectangle, or to its image's shape.
class Mask : public Component {
 public:
  bool byImage = false;
  FIELDS(byImage)
};

class Button : public Component {
 public:
  bool interactable = true;
  Event<> clicked;
  void SetInteractable(bool interactable);
  FIELDS(interactable)
};

class ToggleGroup : public Component {
 public:
  bool allowNone = false;
  FIELDS(allowNone)
};

class Toggle : public Component {
 public:
  bool on = false, interactable = true;
  Ref<SceneObject> mark;  // shown while on
  Ref<ToggleGroup> group;
  Event<bool> changed;
  void Set(bool on);
  void OnFieldsSet() override;
  FIELDS(on, interactable, mark, group)
};

class Slider : public Component {
 public:
  float value = 0, min = 0, max = 1;
  bool whole = false, interactable = true;
  Ref<Rect> handle, bar;
  Event<float> changed;
  void Set(float value);
  void OnFieldsSet() override;
  FIELDS(value, min, max, whole, interactable, handle, bar)
};

enum class InputKind : uint8_t { Any, Number, Password };

class InputField : public Component {
 public:
  std::string text, hint;
  InputKind kind = InputKind::Any;
  int limit = 0;  // characters, 0: none
  bool editable = true;
  Ref<Text> label;
  Event<const std::string&> changed, ended;
  void Set(std::string_view text);
  void Focus();
  bool Focused() const;
  void OnFieldsSet() override;
  FIELDS(text, hint, kind, limit, editable, label)
};

class DropDown : public Component {
 public:
  std::vector<std::string> options;
  int value = 0;
  Ref<Text> label;
  Event<int> changed;
  void Set(int value);
  void SetOptions(std::vector<std::string> options);
  FIELDS(options, value, label)
};

class ScrollView : public Component {
 public:
  Ref<Rect> content, viewport;
  bool horizontal = false, vertical = true;
  Event<Vec2> changed;  // x 0 left, y 1 top
  Vec2 Normalised() const;
  void SetNormalised(Vec2 position);
  void Stop();
  void OnLateFrame() override;
  FIELDS(content, viewport, horizontal, vertical)

 private:
  friend class Pointers;
  Vec2 velocity{0};
  bool dragged = false;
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
  FIELDS(kind, cell, spacing, padding, columns, align, fits)
};

// A live 3D preview inside a window.
class Stage : public Component {
 public:
  Ref<SceneObject> model;
  float fieldOfView = 30, distance = 5, height = 1;
  void Show(Ref<SceneObject> model);
  FIELDS(fieldOfView, distance, height)
};
