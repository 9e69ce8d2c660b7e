/*
 * Turns what is reported about fingers and the wheel into calls on the handlers of interface
 * nodes. Down, Move, Up and Wheel only store; the input phase takes what is stored and replays the
 * reports in order through Handle, which passes them to Press, Drag and Release with the state
 * kept for that finger number. NodeAt finds what lies under a pixel, and Taker climbs from there
 * to a node whose handlers want the event. The plain queries, such as Position and Held, speak of
 * the lowest finger number known.
 */
#include "engine/ui/pointer.h"

#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

namespace {

struct Report {
  enum Kind : uint8_t { Down, Move, Up } kind;
  int finger;
  Vec2 pixel;
  bool again = false;
};

// Stays in the map after the release, so that its last pixel and window are still known. `held` is
// true even when no node took the press.
struct Finger {
  bool held = false;
  Vec2 pixel{0}, start{0};
  Ref<SceneObject> pressed, dragged;  // the nodes whose handlers got the press and the drag
  Ref<SceneObject> window;            // that the last press reached
  bool inside = false, dragging = false;
};

// A finger that moved less than this still clicks.
constexpr float clickRadius = 8;

std::vector<Report> reports;
std::map<int, Finger> fingers;
// Of the primary finger alone, in pixels, summed over its moves in one input phase.
Vec2 movedThisFrame{0};
bool wentDown, wentUp, manyFingers = true;
float wheel;

PointerEvent EventOf(int number, const Finger& finger, Vec2 moved = Vec2(0)) {
  return {number, finger.pixel, moved, Vec3(Interface::ToUnits(finger.pixel), 0)};
}

template <class Handler, class Call>
void Tell(Ref<SceneObject> node, Call call) {
  if (!node) return;
  std::vector<Ref<Handler>> handlers;  // each of them may end the others
  for (Component* component : node->Components())
    if (auto* handler = dynamic_cast<Handler*>(component)) handlers.push_back(handler);
  for (const Ref<Handler>& handler : handlers)
    if (handler) Guarded("pointer", [&] { call(*handler); });
}

// Climbs from the node itself to the root. Press and drag are looked up separately, so a button
// inside a scrolling list can get the press while the list gets the drag.
Ref<SceneObject> Taker(Ref<SceneObject> node, bool ofDrags) {
  for (; node; node = node->Parent())
    for (const Component* component : node->Components()) {
      const auto* handler = dynamic_cast<const PointerHandler*>(component);
      if (handler && (ofDrags ? dynamic_cast<const DragHandler*>(handler) != nullptr : handler->TakesPresses()))
        return node;
    }
  return {};
}

// Windows stand side by side, two levels below the root of the interface.
Ref<SceneObject> WindowOf(Ref<SceneObject> node) {
  // Stops at the node that has just two ancestors. A node nearer to the root is returned as it is,
  // and an empty one stays empty.
  while (node && node->Parent() && node->Parent()->Parent() && node->Parent()->Parent()->Parent())
    node = node->Parent();
  return node;
}

void Press(int number, Finger& finger, bool again) {
  const Ref<SceneObject> node = Pointers::NodeAt(finger.pixel);
  const Ref<SceneObject> before = std::exchange(finger.window, WindowOf(node));
  finger.start = finger.pixel;
  // The release before this has emptied `pressed` and `dragged`, so after this return the rest of
  // the touch reaches no handler, though the finger counts as held.
  if (again && finger.window != before) return;
  finger.pressed = Taker(node, false);
  finger.dragged = Taker(node, true);
  finger.inside = true;
  finger.dragging = false;
  Tell<PointerHandler>(finger.pressed,
                       [&](PointerHandler& handler) { handler.OnPointerDown(EventOf(number, finger)); });
}

void Drag(int number, Finger& finger, Vec2 moved) {
  if (finger.pressed) {
    // Compared by the node that would take a press, not by the topmost one: moving from a button
    // onto its own label is no exit. Coming back in sets `inside` again, so a second exit is told
    // as well.
    const Ref<SceneObject> over = Taker(Pointers::NodeAt(finger.pixel), false);
    const bool inside = over == finger.pressed;
    if (finger.inside && !inside)
      Tell<PointerHandler>(finger.pressed,
                           [&](PointerHandler& handler) { handler.OnPointerExit(EventOf(number, finger)); });
    finger.inside = inside;
  }
  if (!finger.dragged) return;
  // In units, so that the threshold feels alike on all screens: at 2 pixels per unit, 16 pixels
  // are 8 units and still no drag, 17 pixels are 8.5 and begin one.
  const float distance = glm::distance(finger.pixel, finger.start) / Interface::PixelsPerUnit();
  if (!finger.dragging && distance > clickRadius) {
    finger.dragging = true;
    Tell<DragHandler>(finger.dragged, [&](DragHandler& handler) { handler.OnDragBegan(EventOf(number, finger)); });
  }
  // The step that begins a drag also delivers its first OnDrag, with the movement of that step
  // only.
  if (finger.dragging)
    Tell<DragHandler>(finger.dragged, [&](DragHandler& handler) { handler.OnDrag(EventOf(number, finger, moved)); });
}

void Release(int number, Finger& finger) {
  const PointerEvent event = EventOf(number, finger);
  // The finger is reset before any handler runs, so a handler that asks finds it no longer held.
  // Whether it clicks is settled here too, because the handlers below may change what lies under
  // the pixel.
  const Finger last = std::exchange(finger, {.pixel = finger.pixel, .window = finger.window});
  // The drag of something around it takes the click away, and so does what has hidden or covered it since.
  const bool clicks = last.pressed && (!last.dragging || last.dragged == last.pressed) &&
                      Taker(Pointers::NodeAt(last.pixel), false) == last.pressed;
  if (last.dragging) Tell<DragHandler>(last.dragged, [&](DragHandler& handler) { handler.OnDragEnded(event); });
  Tell<PointerHandler>(last.pressed, [&](PointerHandler& handler) { handler.OnPointerUp(event); });
  if (clicks) Tell<PointerHandler>(last.pressed, [&](PointerHandler& handler) { handler.OnPointerClick(event); });
}

void Handle(const Report& report) {
  // With many fingers off, a further finger is ignored while another is held. It never becomes
  // held, so its later moves and its release reach no handler either.
  if (report.kind == Report::Down && report.finger > 0 && !manyFingers)
    for (const auto& [number, other] : fingers)
      if (number != report.finger && other.held) return;
  Finger& finger = fingers[report.finger];
  // Has to be taken before the stored pixel is overwritten in the next step.
  const Vec2 moved = report.pixel - finger.pixel;
  finger.pixel = report.pixel;
  switch (report.kind) {
    case Report::Down:
      if (finger.held) return;
      finger.held = true;
      // The map is sorted and this finger is already in it, so a new finger with a lower number is
      // the primary one from its first report on.
      if (report.finger == fingers.begin()->first) wentDown = true;
      Press(report.finger, finger, report.again);
      break;
    case Report::Move:
      if (report.finger == fingers.begin()->first) movedThisFrame += moved;
      if (finger.held) Drag(report.finger, finger, moved);
      break;
    case Report::Up:
      if (!finger.held) return;
      if (report.finger == fingers.begin()->first) wentUp = true;
      Release(report.finger, finger);
      break;
  }
}

// Starts under the primary finger and climbs until a handler returns true.
void TurnWheel(float lines) {
  for (Ref<SceneObject> node = Pointers::NodeAt(Pointers::Position()); node; node = node->Parent())
    for (Component* component : node->Components())
      if (auto* handler = dynamic_cast<PointerHandler*>(component); handler && handler->OnWheel(lines)) return;
}

const InPhase input(Phase::Input, [] {
  movedThisFrame = Vec2(0);
  wentDown = wentUp = false;
  // Taken out as a whole first: what handlers report while this runs waits for the next frame, and
  // the vector isn't changed during the loop.
  const std::vector<Report> now = std::exchange(reports, {});
  for (const Report& report : now) Handle(report);
  if (const float lines = std::exchange(wheel, 0); lines != 0) TurnWheel(lines);
});

const Finger* Primary() { return fingers.empty() ? nullptr : &fingers.begin()->second; }

}  // namespace

void Pointers::Down(int finger, Vec2 pixel, bool again) { reports.push_back({Report::Down, finger, pixel, again}); }
// At most one step a frame, however often the device reports.
void Pointers::Move(int finger, Vec2 pixel) {
  for (size_t i = reports.size(); i-- > 0;)
    if (reports[i].finger == finger) {
      // Only a move that is the finger's newest report is overwritten. Move, Down, Move, Move
      // becomes Move, Down, Move, so the place of the press is kept.
      if (reports[i].kind != Report::Move) break;
      reports[i].pixel = pixel;
      return;
    }
  reports.push_back({Report::Move, finger, pixel});
}
void Pointers::Up(int finger) {
  Vec2 pixel = fingers[finger].pixel;
  // The newest place still waiting in the queue wins over the last one handled.
  for (const Report& report : reports)
    if (report.finger == finger) pixel = report.pixel;
  reports.push_back({Report::Up, finger, pixel});
}
void Pointers::Wheel(float lines) { wheel += lines; }

Vec2 Pointers::Position() { return Primary() ? Primary()->pixel : Vec2(0); }
Vec2 Pointers::Moved() { return movedThisFrame; }
bool Pointers::WentDown() { return wentDown; }
bool Pointers::Held() { return Primary() && Primary()->held; }
bool Pointers::WentUp() { return wentUp; }

TouchPhase Pointers::Phase() {
  // Began comes first, so a press and release within one frame read as Began.
  if (wentDown) return TouchPhase::Began;
  if (wentUp) return TouchPhase::Ended;
  if (!Held()) return TouchPhase::None;
  return movedThisFrame != Vec2(0) ? TouchPhase::Moved : TouchPhase::Resting;
}

void Pointers::SetManyFingers(bool many) { manyFingers = many; }

Ref<SceneObject> Pointers::NodeAt(Vec2 pixel) {
  const Vec2 point = Interface::ToUnits(pixel);
  const std::vector<InterfaceItem>& items = Interface::Items();
  // Items are in drawing order, so going backwards meets the topmost first.
  for (size_t i = items.size(); i-- > 0;) {
    const InterfaceItem& item = items[i];
    if (!item.graphic || !item.takesTouches || !item.graphic->takesTouches) continue;
    if (item.clip >= 0 && !Interface::Clips()[static_cast<size_t>(item.clip)].Holds(point)) continue;
    SceneObject& node = item.graphic->Object();
    if (!node.GetRect()) continue;
    // Where a line of sight through the point meets the node's plane.
    const glm::mat3 axes(node.LocalToWorld());
    // Seen edge-on or scaled to nothing, the node covers no area, and the matrix below would have
    // no inverse.
    if (std::abs(axes[0].x * axes[1].y - axes[0].y * axes[1].x) < 1e-9f) continue;
    // Undoes turning and scaling in the plane: for a node at (100, 0) scaled by 2, the point (130,
    // 10) is (30, 10) apart and (15, 5) in local units.
    const Vec2 apart = point - Vec2(node.Position());
    const Vec2 local = glm::inverse(glm::mat2(Vec2(axes[0]), Vec2(axes[1]))) * apart;
    if (node.GetRect()->Holds(local)) return node;
  }
  return {};
}

Vec2 Pointers::PixelOf(const SceneObject& node) {
  // The local origin is the pivot, which need not be the centre.
  const Vec2 middle = node.GetRect() ? node.GetRect()->Local().Centre() : Vec2(0);
  return Interface::ToPixels(Vec2(node.ToWorld(Vec3(middle, 0))));
}
