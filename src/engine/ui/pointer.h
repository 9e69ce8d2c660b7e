// Fingers on the interface. On a desktop the mouse is a finger, and keys can hold further ones.
#pragma once

#include "engine/base/maths.h"
#include "engine/scene/component.h"

struct PointerEvent {
  int finger = 0;
  Vec2 position{0};  // pixels, y up
  Vec2 moved{0};     // since the last event
  Vec3 world{0};     // in units of the interface
};

// Handlers of a node. Events go to the topmost node that takes them, or to its nearest ancestor that does; Up and Drag
// go to the pressed node. All of them can be called by code.
class PointerHandler : public Component {
 public:
  virtual void OnPointerDown(const PointerEvent&) {}
  virtual void OnPointerUp(const PointerEvent&) {}
  virtual void OnPointerExit(const PointerEvent&) {}
  virtual void OnPointerClick(const PointerEvent&) {}
  // Lines, upwards. False: it goes on to what lies above in the tree.
  virtual bool OnWheel(float) { return false; }
  // False: only drags; presses go on to what lies above in the tree.
  virtual bool TakesPresses() const { return true; }
};
class DragHandler : public PointerHandler {
 public:
  virtual void OnDragBegan(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnDragEnded(const PointerEvent&) {}
};

enum class TouchPhase : uint8_t { None, Began, Moved, Resting, Ended, Cancelled };

class Pointers {
 public:
  // The primary finger, whatever lies under it.
  static Vec2 Position();
  static Vec2 Moved();
  static bool WentDown();
  static bool Held();
  static bool WentUp();
  static TouchPhase Phase();
  static void SetManyFingers(bool many);

  // What the window system reports, and what tests and scripts play. Handled in the next frame's input phase.
  // `again`: right after the last press, which only counts in the same window: another one has just come up there.
  static void Down(int finger, Vec2 pixel, bool again = false);
  static void Move(int finger, Vec2 pixel);
  static void Up(int finger);
  static void Wheel(float lines);

  // The topmost node at a place that takes touches, or empty.
  static Ref<SceneObject> NodeAt(Vec2 pixel);
  static Vec2 PixelOf(const SceneObject& node);  // its centre
};
