/*
 * Runs the controls of an interface: buttons, toggles, sliders, text fields, drop-downs, scroll
 * views, recycled lists and automatic layout. Pointer events and code change a widget's value
 * through its setter, which refreshes the picture with Show and then raises the change event, so
 * handlers see the new state. Text fields share one static focus and take key strokes once per
 * frame. Scroll views, lists and layouts work in OnLateFrame instead: the list reads the place of
 * the scroll view's content, and the layout acts when the interface's change counter has moved.
 */
#include "engine/ui/widgets.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "engine/render/atlas.h"
#include "engine/scene/tween.h"
#include "engine/ui/interface.h"

namespace {

const RegisterComponent<Button> button;
const RegisterComponent<ToggleGroup> toggleGroup;
const RegisterComponent<Toggle> toggle;
const RegisterComponent<Slider> slider;
const RegisterComponent<InputField> inputField;
const RegisterComponent<DropDown> dropDown;
const RegisterComponent<ScrollView> scrollView;
const RegisterComponent<RecycledList> recycledList;
const RegisterComponent<Layout> layout;
const RegisterComponent<Stage> stage;

// What a widget's state does to its picture and all below it.
void Shade(const SceneObject& node, float shade) {
  // A nested node with a pointer handler of its own is left before its graphics are reached, so
  // pressing or disabling the outer widget does not overwrite the shade that the inner one has
  // set.
  node.Walk([&](SceneObject& below) {
    if (&below != &node && below.Get<PointerHandler>()) return false;
    for (Component* component : below.Components())
      if (auto* graphic = dynamic_cast<Graphic*>(component)) graphic->SetShade(shade);
    return true;
  });
}

// Where a point of the interface lies on a node, 0..1 each way.
Vec2 PartOf(const Rect& rect, Vec3 world) {
  const Rectangle area = rect.Local();
  // The size is floored at 0.001 to keep a flat rectangle from dividing by zero. The result is not
  // clamped: a point outside gives less than 0 or more than 1, and the caller has to limit it.
  return (Vec2(rect.Object().ToLocal(world)) - area.min) / glm::max(area.Size(), Vec2(0.001f));
}

}  // namespace

// Button

void Button::SetInteractable(bool on) {
  if (interactable == on) return;
  interactable = on;
  Show();
}

// Being disabled outranks being held, so a button that is switched off under the finger turns to
// 0.55 at once. `held` stays as it is until the pointer goes up.
void Button::Show() { Shade(Object(), !interactable ? 0.55f : held ? 0.8f : 1); }

void Button::OnPointerDown(const PointerEvent&) {
  held = interactable;
  Show();
}

void Button::OnPointerUp(const PointerEvent&) {
  held = false;
  Show();
}

void Button::OnPointerClick(const PointerEvent&) {
  if (interactable) clicked.Raise();
}

// Toggle

void Toggle::OnEnabled() {
  // The search upwards runs only while no group is set, so a group given in the fields wins over
  // the nearest one above.
  if (!group) group = Object().GetAbove<ToggleGroup>();
  Show();
}

void Toggle::Set(bool newOn) {
  if (on == newOn) return;
  // The new state is stored before the others are switched off. Their Set(false) skips the group
  // loop, so the recursion ends after one level, and their change events come before this toggle's
  // own.
  on = newOn;
  Show();
  if (on && group)
    for (const Ref<Toggle>& other : group->Object().AllBelow<Toggle>())
      if (other.Get() != this && other->group == group) other->Set(false);
  changed.Raise(on);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  // With `allowNone` off, a click cannot switch off the toggle that is on. This is checked for
  // clicks alone; Set(false) from code may still leave the group with none.
  if (!interactable || (on && group && !group->allowNone)) return;
  Set(!on);
}

void Toggle::Show() {
  if (mark) mark->SetActive(on);
}

// Slider

void Slider::Set(float newValue) {
  // Whole values are rounded first and then held between the outermost integers inside the range:
  // with 0.5 to 3.7, a 3.6 rounds to 4 and ends as 3. std::clamp needs ordered bounds, so min must
  // not exceed max, and with `whole` an integer must lie between them.
  newValue = whole ? std::clamp(std::round(newValue), std::ceil(min), std::floor(max)) : std::clamp(newValue, min, max);
  if (value == newValue) return;
  value = newValue;
  Show();
  changed.Raise(value);
}

void Slider::Show() {
  // An empty range counts as part 0 instead of dividing by zero. The bar shows the part as the
  // fill of a filled image, or else by its right anchor: value 5 of 0 to 20 gives 0.25 either way.
  const float part = max > min ? (value - min) / (max - min) : 0;
  if (bar) {
    if (const Ref<Image> image = bar->Get<Image>(); image && image->filled)
      image->SetFill(part);
    else
      bar->SetAnchors(bar->AnchorMin(), {part, bar->AnchorMax().y});
  }
  if (handle) handle->SetAnchors({part, handle->AnchorMin().y}, {part, handle->AnchorMax().y});
}

void Slider::OnPointerDown(const PointerEvent& event) { OnDrag(event); }

void Slider::OnDrag(const PointerEvent& event) {
  const Rect* rect = Object().GetRect();
  // The value jumps to the pointer rather than moving by the distance dragged: at 0.3 of the
  // width, a range of 10 to 20 gives 13. Clamp01 holds it at the ends when the pointer leaves the
  // rectangle.
  if (interactable && rect) Set(min + (max - min) * Clamp01(PartOf(*rect, event.world).x));
}

// Input field

static Ref<InputField> focused;

// Over the letters of a field: the caret, what is selected, and a line below what an input method makes.
class TextMarks : public Graphic {
 public:
  struct Area {
    Rectangle place;
    Colour colour;
    bool operator==(const Area& other) const {
      return place.min == other.place.min && place.max == other.place.max && colour == other.colour;
    }
  };
  void Show(std::vector<Area> now) {
    // The field calls this each frame while it has the focus, so equal areas return early and the
    // mesh is rebuilt only when something moved or the caret blinked.
    if (areas == now) return;
    areas = std::move(now);
    Changed();
  }

 protected:
  void Build(GraphicMesh& mesh, const Rectangle&) override {
    if (areas.empty()) return;
    // The areas are already in the node's space, so the rectangle passed in is not needed. The
    // white place of the atlas leaves the vertex colour as the visible one.
    const AtlasPlace white = Atlas::White();
    mesh.UseTexture(white.page);
    for (const Area& area : areas) mesh.Quad(area.place, white.area, PackColour(area.colour));
  }

 private:
  std::vector<Area> areas;
};

void InputField::Set(std::string_view newText) {
  // Filtering and the limit work on code points, not bytes, so no character is cut in half. For a
  // number with limit 3, "12a45" becomes "1245" and then "124". Signs and decimal points are
  // dropped too.
  std::u32string characters = ToCodepoints(newText);
  if (kind == InputKind::Number) std::erase_if(characters, [](char32_t c) { return c < U'0' || c > U'9'; });
  if (limit > 0 && characters.size() > static_cast<size_t>(limit)) characters.resize(static_cast<size_t>(limit));
  std::string fitting = FromCodepoints(characters);
  // The comparison is with the filtered text, so input that differs only in rejected characters
  // raises no event and leaves the caret alone.
  if (text == fitting) return;
  text = std::move(fitting);
  caret = anchor = characters.size();
  Show();
  changed.Raise(text);
}

void InputField::SetKind(InputKind newKind) {
  // The text already there is not filtered here; that happens at the next Set.
  kind = newKind;
  Show();
}

void InputField::Show() {
  if (!label) return;
  const bool writes = Focused();
  // One asterisk per character keeps the caret's index valid in the masked text. What an input
  // method is composing is inserted into this local copy only; `text` stays unchanged until a
  // stroke delivers the words.
  std::u32string letters =
      kind == InputKind::Password ? std::u32string(CharacterCount(text), U'*') : ToCodepoints(text);
  const std::u32string composed = writes ? ToCodepoints(Keys::Composed()) : U"";
  letters.insert(std::min(caret, letters.size()), composed);
  label->SetAlpha(letters.empty() ? 0.5f : 1);
  if (letters.empty()) {
    first = 0;
    label->Set(hint);
  } else {
    // Of a text that is too long for its line: the part around the caret while one writes, else the beginning.
    size_t end = letters.size();
    if (const Rect* const rect = label->Object().GetRect(); rect && !label->wrap) {
      // Keeps `first` as steady as it can. With letters 10 wide, a line of 45 and the caret after
      // 10 letters, six are dropped on the left and 6 to 9 show. After two are deleted at the end,
      // the last loop uses the room gained and 4 to 7 show. Without focus `at` is 0, which brings
      // back the beginning.
      const size_t at = writes ? caret + composed.size() : 0;
      const auto advance = [&](size_t i) { return Text::Advance(letters[i], label->size); };
      float free = rect->Size().x;
      first = std::min(first, at);
      for (size_t i = first; i < at; ++i) free -= advance(i);
      while (free < 0 && first < at) free += advance(first++);
      for (end = at; end < letters.size() && free >= advance(end); ++end) free -= advance(end);
      while (first > 0 && free >= advance(first - 1)) free -= advance(--first);
      letters = letters.substr(first, end - first);
    }
    // Plain keeps tags that someone types from acting as formatting. The hint above is set without
    // it.
    label->Set(Plain(FromCodepoints(letters)));
  }
  ShowMarks(composed.size());
}

void InputField::ShowMarks(size_t composed) {
  constexpr Colour Selected = Colour::Bytes(54, 67, 231, 80);
  if (!Focused()) {
    if (marks) marks->Show({});
    return;
  }
  // The marks are made at the first focus and kept afterwards. Their node hangs below the label
  // with the same pivot and stretched over it, so that places from the label's Gaps fit without
  // conversion.
  if (!marks) {
    const Ref<SceneObject> node = SceneObject::Make("Marks", label->Object());
    node->SetLayer(label->Object().Layer());
    const Ref<Rect> area = node->Add<Rect>();
    area->SetPivot(label->Object().GetRect()->Pivot());
    area->SetAnchors({0, 0}, {1, 1});
    area->Fill();
    marks = node->Add<TextMarks>();
    // Otherwise the marks could catch presses meant for the field beneath them.
    marks->takesTouches = false;
  }
  // With nothing written the label shows the hint, so only the gap before its first letter counts
  // and the caret stands there.
  const std::vector<Vec2> gaps = text.empty() && !composed ? std::vector{label->Gaps()[0]} : label->Gaps();
  // Turns an index in the text into one in the visible part and holds it at the edges: with
  // `first` 6, place 8 is gap 2 and place 3 is gap 0.
  const auto gap = [&](size_t place) { return gaps[std::min(std::max(place, first) - first, gaps.size() - 1)]; };
  const float half = label->size * 0.6f;
  std::vector<TextMarks::Area> areas;
  const auto [from, to] = std::minmax(caret, anchor);
  // One rectangle per selected character. A pair of gaps at different heights spans a line break
  // and is skipped, as its rectangle would run across both lines.
  for (size_t i = std::max(from, first); i < to && i + 1 - first < gaps.size(); ++i)
    if (const Vec2 left = gap(i), right = gap(i + 1); left.y == right.y)
      areas.push_back({{left - Vec2(0, half), right + Vec2(0, half)}, Selected});
  const Vec2 at = gap(caret + composed);
  if (composed) areas.push_back({{gap(caret) - Vec2(0, half), {at.x, at.y - half + 1.5f}}, label->colour});
  const Rectangle line{at - Vec2(0.8f, half), at + Vec2(0.8f, half)};
  // Shown for half a second, hidden for the next: at 3.2 s the product truncates to 6 and the
  // caret shows, at 3.7 s to 7 and it does not. Alpha 1 undoes the half alpha that the label has
  // with the hint.
  if (Truncate(Time::Real() * 2) % 2 == 0) areas.push_back({line, label->colour.Alpha(1)});
  marks->Show(std::move(areas));
  const auto pixel = [this](Vec2 place) { return Interface::ToPixels(Vec2(label->Object().ToWorld(Vec3(place, 0)))); };
  Keys::WriteAt({pixel(line.min), pixel(line.max)});
}

void InputField::Focus() {
  if (!editable || Focused()) return;
  // The old field must end first: its EndEdit calls Keys::StopText, which after StartText would
  // stop the text input of the new one.
  if (focused) focused->EndEdit();
  focused = this;
  anchor = 0;
  caret = CharacterCount(text);
  Keys::StartText();
  Show();
}

bool InputField::Focused() const { return focused.Get() == this; }

void InputField::EndEdit() {
  if (!Focused()) return;
  // Cleared before the event, so a handler of `ended` finds the field without focus and may call
  // Focus or EndEdit itself. A field that is disabled while focused comes through here too.
  focused = nullptr;
  Keys::StopText();
  Show();
  ended.Raise(text);
}

void InputField::OnDisabled() { EndEdit(); }

size_t InputField::GapAt(Vec3 world) const {
  const size_t count = CharacterCount(text);
  // An empty text shows the hint, whose gaps say nothing about places in the text.
  if (!label || count == 0) return 0;
  const Vec2 place(label->Object().ToLocal(world));
  const std::vector<Vec2> gaps = label->Gaps();
  // Lines first: beside a short one lies its end, not the middle of the next.
  const auto away = [&](Vec2 gap) { return std::abs(gap.y - place.y) * 1000 + std::abs(gap.x - place.x); };
  // The gaps cover only the visible part, so `first` is added back. The limit is needed since the
  // label may also show composed characters that `text` does not hold.
  return std::min(count, first + static_cast<size_t>(std::ranges::min_element(gaps, {}, away) - gaps.begin()));
}

void InputField::OnPointerDown(const PointerEvent& event) {
  if (!editable) return;
  Focus();
  // Focus selects everything; this replaces that selection with a bare caret where the press
  // landed. OnDrag then moves only the caret, and the anchor left here becomes the other end of
  // the selection.
  caret = anchor = GapAt(event.world);
  Show();
}

void InputField::OnDrag(const PointerEvent& event) {
  if (!Focused()) return;
  caret = GapAt(event.world);
  Show();
}

// The second one of two selects all.
void InputField::OnPointerClick(const PointerEvent&) {
  constexpr double Quick = 0.4;
  Focus();
  // The exchange stores the time of this click even when it comes too late, so it can be the first
  // of the next pair. A field that is not editable fails the Focused test.
  if (Time::Real() - std::exchange(clickedAt, Time::Real()) > Quick || !Focused()) return;
  anchor = 0;
  caret = CharacterCount(text);
}

// Whoever has the focus takes the keys, and each one that gets it meanwhile.
void InputField::OnFrame() {
  if (!Focused()) return;
  // Worked out before the strokes are taken but acted on after them, so keys of the same frame
  // still reach the field before the press elsewhere ends it.
  const bool elsewhere =
      Pointers::WentDown() && Object().GetRect() &&
      !Object().GetRect()->Holds(Vec2(Object().ToLocal(Vec3(Interface::ToUnits(Pointers::Position()), 0))));
  static int64_t read = -1;
  // A stroke may move the focus to a field whose OnFrame runs later in the same frame; the stored
  // frame number keeps that field from taking the strokes again. For "a", Tab, "b" the first field
  // gets the "a" and the next one the "b".
  if (std::exchange(read, Time::Frame()) != Time::Frame())
    for (const Stroke& stroke : Keys::Strokes())
      if (focused) focused->Take(stroke);
  Show();
  if (elsewhere) EndEdit();
}

void InputField::Take(const Stroke& stroke) {
  if (!stroke.text.empty()) return Write(stroke.text);
  if (stroke.key == Keys::Tab) return FocusNext();
  if (stroke.key != Keys::Enter) return Edit(stroke);
  // `ended` is raised before `entered`, so a handler of `entered` finds the editing already over.
  EndEdit();
  entered.Raise();
}

void InputField::Edit(const Stroke& stroke) {
  const size_t count = CharacterCount(text);
  const auto [from, to] = std::minmax({caret, anchor});
  // With shift the anchor stays and the selection grows or shrinks; without it both ends meet at
  // the new place.
  const auto go = [&](size_t place) {
    caret = place;
    if (!stroke.shift) anchor = place;
  };
  const auto copy = [&, from = from, to = to] {
    if (kind != InputKind::Password && from < to)
      Device::CopyText(FromCodepoints(ToCodepoints(text).substr(from, to - from)));
  };
  // Control with a key not listed here falls through to the second switch, so control with an
  // arrow moves like the arrow alone. A password is neither copied nor cut.
  if (stroke.control) switch (stroke.key) {
      case 'a':
        anchor = 0;
        caret = count;
        return;
      case 'c':
        return copy();
      case 'x':
        copy();
        return kind == InputKind::Password ? void() : Write("");
      case 'v':
        return Write(Device::CopiedText());
      default:
        break;
    }
  const bool selects = from < to;
  switch (stroke.key) {
    case Keys::Home:
      return go(0);
    case Keys::End:
      return go(count);
    case Keys::Left:
      // A selection collapses to its near end instead of moving by one. The comparison adds 0 or 1
      // as a number and so keeps the unsigned caret from wrapping below zero.
      return go(selects && !stroke.shift ? from : caret - (caret > 0));
    case Keys::Right:
      return go(selects && !stroke.shift ? to : caret + (caret < count));
    case Keys::Backspace:
      // With nothing selected, one step of the caret selects the character to be removed: in "abc"
      // with the caret at 2, it moves to 1 and Write erases the "b". Delete does the same
      // forwards.
      if (!selects && caret > 0) --caret;
      return Write("");
    case Keys::Delete:
      if (!selects && caret < count) ++caret;
      return Write("");
    default:
      return;
  }
}

void InputField::Write(std::string_view words) {
  std::u32string all = ToCodepoints(text), more = ToCodepoints(words);
  // The braces matter: this form of minmax returns copies, while the one with two arguments
  // returns references. Set below moves the caret to the end, and `from` must still hold the old
  // place afterwards.
  const auto [from, to] = std::minmax({caret, anchor});
  if (kind == InputKind::Number) std::erase_if(more, [](char32_t c) { return c < U'0' || c > U'9'; });
  // The selection goes before the room is counted. With limit 5 and two letters of "hello"
  // selected, three remain and a pasted "abcd" is cut to "ab". The inner minimum keeps the
  // unsigned subtraction from wrapping when the text is already over the limit.
  all.erase(from, to - from);
  if (limit > 0)
    more.resize(std::min(more.size(), static_cast<size_t>(limit) - std::min(all.size(), static_cast<size_t>(limit))));
  all.insert(from, more);
  Set(FromCodepoints(all));
  // Has to follow Set, which puts the caret at the end when the text changes.
  caret = anchor = std::min(from + more.size(), CharacterCount(text));
}

void InputField::FocusNext() {
  // Climbs until an ancestor holds at least two editable fields, then takes the one after this, or
  // the first if this is the last. If no ancestor has two, the focus stays.
  for (Ref<SceneObject> above = Object().Parent(); above; above = above->Parent()) {
    std::vector<Ref<InputField>> fields = above->AllBelow<InputField>(false);
    std::erase_if(fields, [](const Ref<InputField>& field) { return !field->editable; });
    if (fields.size() < 2) continue;
    const auto own = std::ranges::find(fields, this, [](const Ref<InputField>& field) { return field.Get(); });
    return (own == fields.end() || own + 1 == fields.end() ? fields.front() : *(own + 1))->Focus();
  }
}

// Drop-down

void DropDown::Set(int newValue) {
  if (newValue == value || newValue < 0 || newValue >= static_cast<int>(options.size())) return;
  value = newValue;
  Show();
  changed.Raise(value);
}

void DropDown::SetOptions(std::vector<std::string> newOptions) {
  options = std::move(newOptions);
  // Keeps the value a valid index, or 0 for an empty list, and raises no event even if it moves.
  // With no options the label keeps its old caption.
  value = std::clamp(value, 0, std::max(0, static_cast<int>(options.size()) - 1));
  Show();
}

void DropDown::Show() {
  if (label && value >= 0 && value < static_cast<int>(options.size())) label->Set(options[static_cast<size_t>(value)]);
}

void DropDown::Close() {
  if (list) list->Destroy();
  list = nullptr;
}

void DropDown::OnFrame() {
  if (!list || !Pointers::WentDown()) return;
  // The list hangs below this object, so a press on an option counts as inside and the list
  // survives until the click on the row arrives.
  for (Ref<SceneObject> node = Pointers::NodeAt(Pointers::Position()); node; node = node->Parent())
    if (node.Get() == &Object()) return;
  Close();
}

void DropDown::OnPointerClick(const PointerEvent&) {
  if (list) return Close();
  const Vec2 size = Object().GetRect() ? Object().GetRect()->Size() : Vec2(160, 36);
  list = SceneObject::Make("Options", Object());
  list->SetLayer(Object().Layer());
  const Ref<Rect> area = list->Add<Rect>();
  // Hangs from the lower edge, 4 units below it and as wide as the widget, with one widget height
  // per option: three options at 36 give offsets from -4 down to -112.
  area->SetAnchors({0, 0}, {1, 0});
  area->SetPivot({0.5f, 1});
  area->SetOffsetMax({0, -4});
  area->SetOffsetMin({0, -4 - size.y * static_cast<float>(options.size())});
  list->Add<Canvas>()->SetOrder(1000);
  const Ref<Image> own = Object().Get<Image>();
  for (size_t i = 0; i < options.size(); ++i) {
    const Ref<SceneObject> row = SceneObject::Make("Option", list);
    row->SetLayer(Object().Layer());
    const Ref<Rect> place = row->Add<Rect>();
    place->SetAnchors({0, 1}, {1, 1});
    place->SetOffsetMax({0, -size.y * static_cast<float>(i)});
    place->SetOffsetMin({0, -size.y * static_cast<float>(i + 1)});
    const Ref<Image> back = row->Add<Image>();
    if (own) {
      back->SetSprite(own->sprite);
      back->sliced = own->sliced;
      back->SetColour(own->colour);
    }
    const Ref<SceneObject> caption = SceneObject::Make("Text", row);
    caption->SetLayer(Object().Layer());
    caption->Add<Rect>()->SetAnchors({0, 0}, {1, 1});
    caption->GetRect()->Fill();
    const Ref<Text> text = caption->Add<Text>();
    if (label) {
      text->size = label->size;
      text->SetColour(label->colour);
    }
    text->Set(options[i]);
    row->Add<Button>()->clicked.Add(*this, [this, i] {
      Close();
      Set(static_cast<int>(i));
    });
  }
}

// Scroll view. The content hangs by its upper left corner or stretches over the view.

Rectangle ScrollView::Range() const {
  if (!content || !viewport) return {};
  // Limits for the anchored position: the content moves left into negative x and up into positive
  // y. Content 1000 high in a view of 400 may stand at y 0 to 600; content that fits gets no room
  // at all.
  const Vec2 free = glm::max(Vec2(0), content->Size() - viewport->Size());
  return {{-free.x, 0}, {0, free.y}};
}

Vec2 ScrollView::Normalised() const {
  const Rectangle range = Range();
  const Vec2 place = content ? content->AnchoredPosition() : Vec2(0);
  // Vertically 1 is the top: at y 150 of 600 the result is 0.75. An axis without room reports its
  // start, which also avoids dividing by zero.
  return {range.min.x < 0 ? Clamp01(place.x / range.min.x) : 0,
          range.max.y > 0 ? 1 - Clamp01(place.y / range.max.y) : 1};
}

void ScrollView::SetNormalised(Vec2 position) {
  if (!content) return;
  const Rectangle range = Range();
  Vec2 place = content->AnchoredPosition();
  if (horizontal) place.x = range.min.x * position.x;
  if (vertical) place.y = range.max.y * (1 - position.y);
  content->SetAnchoredPosition(place);
}

void ScrollView::Scroll(Vec2 units) {
  if (!content) return;
  const Rectangle range = Range();
  Vec2 place = content->AnchoredPosition();
  if (horizontal) place.x = std::clamp(place.x + units.x, range.min.x, 0.0f);
  if (vertical) place.y = std::clamp(place.y + units.y, 0.0f, range.max.y);
  content->SetAnchoredPosition(place);
  velocity = Vec2(0);
}

bool ScrollView::OnWheel(float lines) {
  constexpr float Line = 40;  // units
  Scroll(vertical ? Vec2(0, -lines * Line) : Vec2(lines * Line, 0));
  return true;
}

void ScrollView::OnDragBegan(const PointerEvent&) {
  dragged = true;
  velocity = Vec2(0);
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (!content) return;
  // The event counts in pixels, the content in units.
  const Vec2 moved = event.moved / Interface::PixelsPerUnit();
  const Rectangle range = Range();
  Vec2 place = content->AnchoredPosition();
  const auto pull = [](float& at, float by, float low, float high) {
    // Beyond its ends the content follows only half as far.
    at += at + by < low || at + by > high ? by * 0.5f : by;
  };
  if (horizontal) pull(place.x, moved.x, range.min.x, 0);
  if (vertical) pull(place.y, moved.y, 0, range.max.y);
  content->SetAnchoredPosition(place);
}

void ScrollView::OnLateFrame() {
  if (!content) return;
  const float dt = Time::UnscaledDelta();
  Vec2 place = content->AnchoredPosition();
  if (dragged) {
    // A running average, half old and half new, so that one uneven frame does not decide the speed
    // after release. A frame of no length is left out, as it would divide by zero.
    if (dt > 0) velocity = glm::mix(velocity, (place - lastPlace) / dt, 0.5f);
  } else {
    const Rectangle range = Range();
    const Vec2 low(range.min.x, 0), high(0, range.max.y);
    for (int axis = 0; axis < 2; ++axis) {
      if (!(axis == 0 ? horizontal : vertical)) continue;
      const float inside = std::clamp(place[axis], low[axis], high[axis]);
      // Outside its range the content loses its speed and eases back, snapping when less than half
      // a unit remains. Inside, it coasts on and slows down until the speed is 5 or less.
      if (inside != place[axis]) {
        velocity[axis] = 0;
        place[axis] =
            std::abs(place[axis] - inside) < 0.5f ? inside : Lerp(place[axis], inside, 1 - PerFrame(0.7f, dt));
      } else if (std::abs(velocity[axis]) > 5) {
        place[axis] += velocity[axis] * dt;
        velocity[axis] *= PerFrame(0.9f, dt);
      }
    }
    content->SetAnchoredPosition(place);
  }
  // Comparing with the last frame catches movement from any source, be it drag, wheel or code, and
  // raises one event per frame at most.
  if (place != lastPlace) changed.Raise(Normalised());
  lastPlace = place;
}

// Recycled list

void RecycledList::SetCount(int newCount) {
  count = std::max(0, newCount);
  if (scroll && scroll->content) {
    // Rounds up, so a last line that is only partly filled has room too: 10 entries in 3 columns
    // make 4 lines.
    const int lines = (count + columns - 1) / std::max(1, columns);
    if (Sideways())
      scroll->content->SetWidth(static_cast<float>(lines) * cell.x);
    else
      scroll->content->SetHeight(static_cast<float>(lines) * cell.y);
  }
  Place(true);
}

void RecycledList::Refresh() { Place(true); }

void RecycledList::ScrollTo(int index) {
  if (!scroll || !scroll->content || !scroll->viewport) return;
  const int axis = Sideways() ? 0 : 1;
  const float most = std::max(0.0f, scroll->content->Size()[axis] - scroll->viewport->Size()[axis]);
  const float line = static_cast<float>(std::clamp(index, 0, std::max(0, count - 1)) / std::max(1, columns));
  Vec2 place = scroll->content->AnchoredPosition();
  place[axis] = std::min(most, line * cell[axis]) * (Sideways() ? -1.0f : 1.0f);
  scroll->content->SetAnchoredPosition(place);
  scroll->Stop();
  Place(false);
}

void RecycledList::OnLateFrame() { Place(false); }

void RecycledList::Place(bool all) {
  if (!row || !scroll || !scroll->content || !scroll->viewport) return;
  row->SetActive(false);
  const int axis = Sideways() ? 0 : 1;
  const Vec2 place = scroll->content->AnchoredPosition();
  const int first = Truncate(std::max(0.0f, Sideways() ? -place.x : place.y) / cell[axis]) * columns;
  // Two lines more than fit whole, for the partly visible ones at both ends: a view of 100 with
  // cells of 40, scrolled by 30, touches four lines. The cell must not be 0 along the scrolling
  // axis.
  const int room = (Truncate(scroll->viewport->Size()[axis] / cell[axis]) + 2) * columns;
  while (static_cast<int>(rows.size()) < std::min(room, count)) {
    const Ref<SceneObject> copy = SceneObject::Copy(*row, scroll->content->Object());
    copy->GetRect()->SetAnchors({0, 1}, {0, 1});
    copy->GetRect()->SetPivot({0, 1});
    copy->GetRect()->SetSizeDelta(cell);
    rows.push_back(copy);
    shown.push_back(-1);
  }
  // The row of an index is always the same one, so scrolling fills only what comes into sight.
  const int size = static_cast<int>(rows.size());
  for (int index = first; index < first + size; ++index) {
    // Consecutive indices get different slots: with 4 rows, going from first index 3 to 4 changes
    // only slot 3, from 3 to 7. When the pool grows the slots shift, and the comparison with
    // `shown` finds the rows to fill again.
    const auto slot = static_cast<size_t>(index % std::max(1, size));
    const bool visible = index < count;
    if (!all && shown[slot] == (visible ? index : -1)) continue;
    shown[slot] = visible ? index : -1;
    rows[slot]->SetActive(visible);
    if (!visible) continue;
    Vec2 at(index % columns, index / columns);
    if (Sideways()) std::swap(at.x, at.y);
    rows[slot]->GetRect()->SetAnchoredPosition(at * cell * Vec2(1, -1));
    if (fill) fill(index, rows[slot]);
  }
}

// Layout

void Layout::OnLateFrame() {
  if (arrangedAt == Interface::Changes()) return;
  Arrange();
  // The counter is read again after Arrange, so changes that arranging itself causes do not start
  // another round in the next frame.
  arrangedAt = Interface::Changes();
}

void Layout::Arrange() {
  Rect* own = Object().GetRect();
  if (!own) return;
  std::vector<Rect*> shown;
  for (const SceneObject* child : Object().Children())
    if (child->ActiveSelf() && child->GetRect()) shown.push_back(child->GetRect());
  const Vec2 inner = own->Size() - Vec2(padding.x + padding.z, padding.y + padding.w);
  // A grid without set columns takes as many as fit. The last cell needs no spacing after it,
  // hence the spacing added to the width: 320 with cells of 100 and gaps of 10 gives 330 / 110 =
  // 3.
  const int across = kind == Row      ? std::max(1, static_cast<int>(shown.size()))
                     : kind == Column ? 1
                     : columns > 0    ? columns
                                      : std::max(1, Truncate((inner.x + spacing.x) / (cell.x + spacing.x)));
  const auto sizeOf = [&](const Rect& rect) { return kind == Grid ? cell : rect.Size(); };
  // The whole block first, to align it.
  Vec2 whole(0);
  for (const Rect* rect : shown) {
    const Vec2 size = sizeOf(*rect);
    if (kind == Row) whole = {whole.x + size.x + spacing.x, std::max(whole.y, size.y)};
    if (kind == Column) whole = {std::max(whole.x, size.x), whole.y + size.y + spacing.y};
  }
  const int lines = (static_cast<int>(shown.size()) + across - 1) / across;
  if (kind == Grid) whole = (cell + spacing) * Vec2(std::min(across, static_cast<int>(shown.size())), lines);
  // The sums above count a spacing after the last child as well, which is taken off here. The
  // maximum keeps the block from going negative when there are no children.
  whole = glm::max(Vec2(0), whole - Vec2(kind == Column ? 0 : spacing.x, kind == Row ? 0 : spacing.y));
  // Must come before the rectangle is read below, since alignment uses the size set here.
  if (fits) own->SetSizeDelta(whole + Vec2(padding.x + padding.z, padding.y + padding.w));

  const Rectangle area = own->Local();
  // Relies on the order of Align, three to a row: MiddleRight is 5, so horizontal 2 and vertical
  // 1, which put all of the free width on the left and half of the free height above.
  const int horizontal = static_cast<int>(align) % 3, vertical = static_cast<int>(align) / 3;
  const Vec2 free = area.Size() - Vec2(padding.x + padding.z, padding.y + padding.w) - whole;
  Vec2 pen(area.min.x + padding.x + free.x * 0.5f * static_cast<float>(horizontal),
           area.max.y - padding.w - free.y * 0.5f * static_cast<float>(vertical));
  const Vec2 start = pen;
  for (size_t i = 0; i < shown.size(); ++i) {
    Rect& rect = *shown[i];
    if (kind == Grid) rect.SetSizeDelta(cell);
    const Vec2 size = sizeOf(rect);
    const float lean = 0.5f * static_cast<float>(kind == Column ? horizontal : vertical);
    const Vec2 shift = kind == Row      ? Vec2(0, -(whole.y - size.y) * lean)
                       : kind == Column ? Vec2((whole.x - size.x) * lean, 0)
                                        : Vec2(0);
    const Vec2 corner = pen + shift;
    // From the upper left corner to the pivot, where the node's position lies: a child of 40 by 20
    // with a centred pivot and its corner at (10, 100) goes to (30, 90).
    const Vec2 place(corner.x + size.x * rect.Pivot().x, corner.y - size.y * (1 - rect.Pivot().y));
    SceneObject& object = rect.Object();
    if (!Near(object.LocalPosition(), Vec3(place, object.LocalPosition().z), 0.01f))
      object.SetLocalPosition(Vec3(place, object.LocalPosition().z));
    if (kind == Row) pen.x += size.x + spacing.x;
    if (kind == Column) pen.y -= size.y + spacing.y;
    if (kind == Grid)
      pen = (i + 1) % static_cast<size_t>(across) == 0 ? Vec2(start.x, pen.y - cell.y - spacing.y)
                                                       : Vec2(pen.x + cell.x + spacing.x, pen.y);
  }
}

TYPE_HERE(Button)
TYPE_HERE(Toggle)
TYPE_HERE(Slider)
TYPE_HERE(InputField)
