// What falls off a fighter who dies: it flies a little way, lies there, and sinks into the ground.
#pragma once

#include <vector>

#include "engine/base/ref.h"

class SceneObject;

// Copies of what he wears, which end by themselves.
std::vector<Ref<SceneObject>> DropPieces(const std::vector<Ref<SceneObject>>& worn);
