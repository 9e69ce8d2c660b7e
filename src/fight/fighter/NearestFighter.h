// Whom monsters, towers and programs are after.
#pragma once

#include <functional>
#include <limits>

#include "engine/base/maths.h"
#include "engine/base/ref.h"

class PlayerControllerManager;

// The nearest fighter who lives and fits; null when nobody does. `within`: metres.
Ref<PlayerControllerManager> NearestFighter(Vec3 place, float within = std::numeric_limits<float>::max(),
                                            const std::function<bool(const PlayerControllerManager&)>& fits = {});
