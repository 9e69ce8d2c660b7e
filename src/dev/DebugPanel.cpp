/*
 * Builds the interface of the developers' tools on a sheet of its own, a canvas made when the
 * first element is added. Labels, buttons, toggles and windows all pass through Add, which
 * converts pixels to interface units and measures from the parent's upper left corner. The sheet
 * hangs beside the tool's object and not below it, so the three handlers for enabling, disabling
 * and destroying have to pass each change on to it.
 */
#include "dev/DebugPanel.h"

#include "data/GameCache.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

namespace {

constexpr int OnTop = 400;
constexpr Colour Back{0, 0, 0, 0.5f};

class DebugWindow : public DragHandler {
 public:
  void OnDrag(const PointerEvent& event) override {
    // The pointer's movement comes in pixels, the position is in interface units, hence the
    // division.
    Rect& rect = *Object().GetRect();
    rect.SetAnchoredPosition(rect.AnchoredPosition() + event.moved / Interface::PixelsPerUnit());
  }
};

}  // namespace

void DebugPanel::OnEnabled() {
  if (sheet) sheet->SetActive(true);
}
void DebugPanel::OnDisabled() {
  if (sheet) sheet->SetActive(false);
}
void DebugPanel::OnDestroyed() {
  if (sheet) sheet->Destroy();
}

// Without a parent the node goes straight onto the sheet. Corners count downwards from the top
// while anchored positions grow upwards, so y changes its sign: at 2 pixels per unit, corner {10,
// 50} becomes position {5, -25}.
Ref<SceneObject> DebugPanel::Add(std::string_view name, Vec2 corner, Vec2 size, Ref<SceneObject> parent) {
  if (!sheet) {
    sheet = SceneObject::Make(Name(), GameCache::UIParent->Parent());
    const Ref<Rect> whole = sheet->Add<Rect>();
    whole->SetAnchors(Vec2(0), Vec2(1));
    whole->Fill();
    sheet->Add<Canvas>()->SetOrder(OnTop);
  }
  const float scale = 1 / Interface::PixelsPerUnit();
  const Ref<SceneObject> node = SceneObject::Make(name, parent ? parent : sheet);
  const Ref<Rect> rect = node->Add<Rect>();
  rect->SetAnchors(Vec2(0, 1), Vec2(0, 1));
  rect->SetPivot({0, 1});
  rect->SetSizeDelta(size * scale);
  rect->SetAnchoredPosition(Vec2(corner.x, -corner.y) * scale);
  return node;
}

Ref<Text> DebugPanel::AddLabel(Vec2 corner, Vec2 size, float letters, Ref<SceneObject> parent) {
  const Ref<Text> label = Add("Label", corner, size, parent)->Add<Text>();
  label->takesTouches = false;
  label->align = Align::UpperLeft;
  label->wrap = false;
  label->size = letters / Interface::PixelsPerUnit();
  label->outline = {0, 0, 0, 1};
  return label;
}

Ref<SceneObject> DebugPanel::AddButton(std::string_view caption, Vec2 corner, Vec2 size,
                                       std::function<void()> pressed) {
  const Ref<SceneObject> node = Add(caption, corner, size);
  node->Add<Image>()->SetColour(Back);
  node->Add<Button>()->clicked.Add(*this, std::move(pressed));
  const Ref<Text> label = AddLabel({}, size, 24, node);
  label->align = Align::Middle;
  label->Set(caption);
  return node;
}

void DebugPanel::AddToggle(std::string_view caption, Vec2 corner, Vec2 size, bool on,
                           std::function<void(bool)> changed) {
  constexpr float Mark = 20;  // pixels
  const Ref<SceneObject> node = Add(caption, corner, size);
  node->Add<Image>()->SetColour(Back);
  const Ref<SceneObject> mark = Add("Mark", {4, 4}, Vec2(Mark), node);
  mark->Add<Image>()->takesTouches = false;
  const Ref<Toggle> toggle = node->Add<Toggle>();
  toggle->mark = mark;
  // Set comes before the handler is added, so the initial state is not reported to the caller.
  toggle->Set(on);
  mark->SetActive(on);
  toggle->changed.Add(*this, std::move(changed));
  // The caption starts below the mark, at 20 + 8 = 28 pixels; a toggle of 100 by 100 leaves it 92
  // by 72.
  const Ref<Text> label = AddLabel({4, Mark + 8}, size - Vec2(8, Mark + 8), 16, node);
  label->wrap = true;
  label->Set(caption);
}

Ref<SceneObject> DebugPanel::AddWindow(Vec2 corner, Vec2 size) {
  const Ref<SceneObject> node = Add("Window", corner, size);
  const Ref<Image> back = node->Add<Image>();
  back->SetColour(Back);
  back->takesTouches = false;
  node->Add<DebugWindow>();
  return node;
}
