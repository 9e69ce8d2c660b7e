#include "engine/scene/path.h"

static const RegisterComponent<Path> registered;

void Path::OnStarted() {
  if (playsAtOnce) Play();
}

void Path::Play() {
  Kill();
  if (points.empty()) return ended.Raise();
  tween = Tween::Along(Object(), points, duration).Ease(ease).Loops(loops).Then([this] { ended.Raise(); });
}

void Path::Kill() { tween.Kill(); }
