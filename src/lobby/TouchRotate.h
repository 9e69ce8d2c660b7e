// Turns something as a finger drags over its node, and lets it run on for a moment after a swing.
//
//   View->mTurn->OnTurned.Add(*this, [figure](float degrees) { ... });
#pragma once

#include "engine/base/event.h"
#include "engine/ui/pointer.h"

class TouchRotate : public DragHandler {
 public:
  static constexpr bool AddedWhenBound = true;
  Event<float> OnTurned;  // degrees to the right, as seen by who drags

  bool TakesPresses() const override { return false; }
  void OnDragBegan(const PointerEvent&) override { swing = dragged = 0; }
  void OnDrag(const PointerEvent& event) override;
  void OnDragEnded(const PointerEvent&) override { swing = dragged; }
  void OnFrame() override;
  FIELDS()

 private:
  float dragged = 0, swing = 0;  // degrees
};
