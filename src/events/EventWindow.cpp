/*
 * Moves a column between its place and 250 units left of it, and holds a button back for its first
 * half second.
 */
#include "events/EventWindow.h"

#include "engine/scene/tween.h"

static constexpr float Beyond = 250, Sliding = 0.4f;

void EventWindow::SlideIn(const Ref<SceneObject>& column) {
  // The place is read before the tween starts, so a call halfway through a slide would take a
  // halfway place for the final one.
  const float place = column->LocalPosition().x;
  Tween::MoveLocalX(column, place, Sliding).From(place - Beyond).Ease(InBack);
}

void EventWindow::SlideOut(const Ref<SceneObject>& column) {
  Tween::MoveLocalX(column, column->LocalPosition().x - Beyond, Sliding).Ease(OutBack);
}

void EventWindow::WaitToEnable(const Ref<UIWrapper>& button) {
  constexpr float TooEarly = 0.5f;
  button->SetButtonEnable(false);
  button->After(TooEarly, [button] { button->SetButtonEnable(true); });
}
