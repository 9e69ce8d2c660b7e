/*
 * Keeps a scaled and an unscaled clock that move only in BeginFrame, beside a real one that is
 * read anew at each call. Fixed steps move no clock; between BeginFixedStep and EndFixedSteps only
 * the answer of Delta changes.
 */
#include "engine/base/clock.h"

#include <algorithm>
#include <chrono>

namespace {

const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
double now, unscaled, frameBegan, sceneLoadedAt;
float frameDelta, unscaledDelta, scale = 1;
int frame;
bool inFixedStep;

}  // namespace

double Time::Now() { return now; }
double Time::Unscaled() { return unscaled; }
float Time::Delta() { return inFixedStep ? FixedDelta : frameDelta; }
float Time::UnscaledDelta() { return unscaledDelta; }
double Time::Real() { return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(); }
double Time::FrameBegan() { return frameBegan; }
double Time::SinceSceneLoad() { return now - sceneLoadedAt; }
int Time::Frame() { return frame; }
float Time::Scale() { return scale; }
// A negative scale counts as 0, so game time can't run backwards.
void Time::SetScale(float newScale) { scale = std::max(0.0f, newScale); }

void Time::BeginFrame(float realDelta) {
  frameBegan = Real();
  // A hitch of 3 s counts as 0.1 s; at scale 0.5 game time then moves by 0.05.
  unscaledDelta = std::clamp(realDelta, 0.0f, 0.1f);
  frameDelta = unscaledDelta * scale;
  now += static_cast<double>(frameDelta);
  unscaled += static_cast<double>(unscaledDelta);
  ++frame;
}

void Time::BeginFixedStep() { inFixedStep = true; }
void Time::EndFixedSteps() { inFixedStep = false; }
void Time::SceneLoaded() { sceneLoadedAt = now; }
