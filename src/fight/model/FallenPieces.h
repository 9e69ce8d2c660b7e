// What falls off a fighter who dies, or a tower: it flies a little way, lies there, and sinks into the ground.
#pragma once

#include <vector>

#include "engine/base/ref.h"

class SceneObject;

// Copies of these, which end by themselves. `far` is in metres, `stay` in seconds.
std::vector<Ref<SceneObject>> DropPieces(const std::vector<Ref<SceneObject>>& worn, float far = 0.9f, float stay = 5);
