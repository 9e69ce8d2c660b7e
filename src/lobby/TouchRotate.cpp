/*
 * A drag passes its sideways movement straight on to OnTurned and sums it; once the finger lifts,
 * OnFrame spends that sum at a falling rate.
 */
#include "lobby/TouchRotate.h"

#include "engine/base/clock.h"

static const RegisterComponent<TouchRotate> registered;

void TouchRotate::OnDrag(const PointerEvent& event) {
  dragged += event.moved.x;
  OnTurned(event.moved.x);
}

void TouchRotate::OnFrame() {
  constexpr float Speed = 2, Loss = 150;  // of the swing, a second
  if (swing == 0) return;
  OnTurned(swing * Speed * Time::Delta());
  // Held at zero so that the swing can't reverse; a swing of 300 runs out in two seconds.
  const float less = std::max(0.0f, std::abs(swing) - Loss * Time::Delta());
  swing = std::copysign(less, swing);
  if (less == 0) swing = 0;
}
