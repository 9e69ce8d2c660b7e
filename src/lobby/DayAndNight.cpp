/*
 * Picks the lobby's look once, when the component starts, from the clock of the device; from then
 * on it only turns the sky, a little each frame.
 */
#include "lobby/DayAndNight.h"

#include "core/TimeAction.h"
#include "engine/base/clock.h"
#include "engine/render/material.h"
#include "engine/render/renderers.h"

static const RegisterComponent<DayAndNight> registered;

void DayAndNight::OnStarted() {
  const DateTime now = TimeAction::DeviceTime();
  // Whole hours since midnight: 6:59 gives 6, still night, and 7:00 gives 7, day.
  const auto hour = std::chrono::floor<std::chrono::hours>(now - std::chrono::floor<std::chrono::days>(now)).count();
  const bool night = IsNight(static_cast<int>(hour));
  if (NightBG) NightBG->SetActive(night);
  if (!night) return;
  sun->colour = {0.62f, 0.7f, 1, 1};
  sun->strength = 0.5f;
  sun->ambient = {0.36f, 0.4f, 0.62f, 1};
  sky->OwnMaterial().Set("_Color", Colour::Hex("#131a4a"));
  sky->OwnMaterial().Set("_TintColor", Colour::Hex("#4d5fa8"));
}

void DayAndNight::OnFrame() {
  constexpr float Turn = 0.5f;  // degrees a second
  // fmod keeps the angle below 360, so it never grows too large for a float to take such small
  // steps.
  skyAngle = std::fmod(skyAngle + Turn * Time::Delta(), 360.0f);
  sky->OwnMaterial().Set("_Rotation", skyAngle);
}
