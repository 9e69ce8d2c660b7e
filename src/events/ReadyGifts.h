// Everything that waits to be taken in the lists of tasks, levels, achievements, races and events, and for coming by:
// how each is taken. What costs something is left to the player.
#pragma once

#include <functional>
#include <vector>

std::vector<std::function<void()>> ReadyGifts();
void TakeLevelGift(int id);
