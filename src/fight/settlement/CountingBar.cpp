/*
 * Set puts number and bar at a value at once, RunTo lets both move on from there, and OnFrame
 * writes the number as it stands.
 */
#include "fight/settlement/CountingBar.h"

#include "engine/scene/tween.h"

static const RegisterComponent<CountingBar> registered;

void CountingBar::Set(int value, int newLimit) {
  shown = static_cast<float>(value);
  // A limit of 0 becomes 1, since Set and RunTo divide by it.
  limit = std::max(newLimit, 1);
  fill->SetFill(shown / static_cast<float>(limit));
}

void CountingBar::RunTo(int value, float countSeconds, float fillSeconds, std::function<void()> then) {
  const auto to = static_cast<float>(value);
  Tween::Value(*this, to, countSeconds, [this] { return shown; }, [this](float now) { shown = now; }, &shown);
  Tween::Fill(fill->Object(), to / static_cast<float>(limit), fillSeconds).Then(std::move(then));
}

void CountingBar::OnFrame() { number->Set(Format("{}/{}", static_cast<int>(std::lround(shown)), limit)); }
