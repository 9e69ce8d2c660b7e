#pragma once

#include <string>

#include "core/GameEnums.h"

// As players read it; the number of a style that has no name.
std::string FightStyleName(FightStyle style);
