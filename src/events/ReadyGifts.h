// Everything that waits to be taken in the lists of tasks, levels and achievements, and for coming by: how each is
// taken.
#pragma once

#include <functional>
#include <vector>

std::vector<std::function<void()>> ReadyGifts();
void TakeLevelGift(int id);
