/*
 * A component that moves its object along a list of points with a tween and raises an event at the
 * end, started by Play or by OnStarted.
 */
#include "engine/scene/path.h"

#include "engine/assets/templates.h"

static const RegisterComponent<Path> registered;
// As scenes write them, in the order of the enumeration.
static const bool named = [] {
  AddEnumNames("EaseKind", {"linear", "inQuad",  "outQuad",   "inOutQuad", "inCubic",   "outCubic",  "inOutCubic",
                            "inSine", "outSine", "inOutSine", "inExpo",    "outExpo",   "inCirc",    "outCirc",
                            "inBack", "outBack", "inOutBack", "inBounce",  "outBounce", "inElastic", "outElastic"});
  return true;
}();

void Path::OnStarted() {
  if (playsAtOnce) Play();
}

void Path::Play() {
  Kill();
  // Without points there is nothing to tween, so the end is raised inside this call.
  if (points.empty()) return ended.Raise();
  tween = Tween::Along(Object(), points, duration).Ease(ease).Loops(loops).Then([this] { ended.Raise(); });
}

void Path::Kill() { tween.Kill(); }
