/*
 * Takes both values from macros that the build must define.
 */
#include "core/Settings.h"

const std::string_view Settings::MakersKey = MAKERS_KEY;
const bool Settings::ForPlayers = FOR_PLAYERS;
